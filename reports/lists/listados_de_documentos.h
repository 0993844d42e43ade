// Lists of the documents between two dates: all by type, or those of one type by month of entry.
#pragma once

#include "app/globales.h"
#include "reports/framework/w_ruzavoz_reporte.h"
#include "runtime/values/functions.h"

// Retrieves documents by type and date range, with the three classes sharing one retrieval and
// differing in their definition and questions. preguntas() ties the dialog's fields to members,
// and dw_1_ue_recuperar() passes the same members to the definition, so the questions must be
// answered first. The public constructors hand a title and a definition to the protected one.
class wr_listado_de_documentos : public w_ruzavoz_reporte {
  Q_OBJECT

 public:
  wr_listado_de_documentos()
      : wr_listado_de_documentos("Listado de documentos", "dwr_listado_de_documentos") {}

 protected:
  wr_listado_de_documentos(const Text& titulo, const char* definicion)
      : w_ruzavoz_reporte(titulo, definicion) {}

  Preguntas preguntas() override {
    return {"Listado de documentos",
            {{"fecha_inicio", idate_fecha_inicio}, {"fecha_final", idate_fecha_final}}};
  }
  int dw_1_ue_recuperar() override {
    // The order must match the arguments of the three definitions. Only the list of one type asks
    // for is_id_documento; the other two pass it as declared.
    return dw_1.retrieve(gs_id_empresa, idate_fecha_inicio, idate_fecha_final, is_id_documento);
  }
  // Proposed range, computed when the window is created: on 15 May 2024, it runs from 1 January
  // 2024 to 15 May 2024.
  Date idate_fecha_inicio = date(year(today()), 1, 1), idate_fecha_final = today();
  Text is_id_documento;
};

// Also shows the payee of each document.
class wr_listado_de_documentos_librado : public wr_listado_de_documentos {
  Q_OBJECT

 public:
  wr_listado_de_documentos_librado()
      : wr_listado_de_documentos("Listado de documentos", "dwr_listado_de_documentos_librado") {}
};

class wr_listado_de_documentos_un_tipo : public wr_listado_de_documentos {
  Q_OBJECT

 public:
  wr_listado_de_documentos_un_tipo()
      : wr_listado_de_documentos("Listado de documentos de un tipo", "dwr_listado_de_documentos_un_tipo") {}

 private:
  Preguntas preguntas() override {
    // The qualified call gets the two date questions of the base; an unqualified one would call
    // this override again without end.
    Preguntas preguntas = wr_listado_de_documentos::preguntas();
    preguntas.campos.push_back({"documento", is_id_documento});
    return preguntas;
  }
};
