// Brings a company from an archive into the database, under an id that the user chooses.
#pragma once

#include "archive/empresa_importada.h"
#include "runtime/window/controls.h"
#include "runtime/window/datawindow.h"

// Holds what the imports of both archive versions share: the window, the tables read from the
// archive, and the steps that store them. A derived class supplies the title, the form and the
// class of archive through the protected constructor, and may override ofrecer_copias, which runs
// after the keys are renewed and before anything is inserted. For version 2 that step does
// nothing.
class w_importar_una_empresa : public Window {
  Q_OBJECT

 public slots:
  void on_open() override;
  int on_key(int key, int flags) override;
  void dw_1_constructor();
  int dw_1_ue_tecla(int key);
  void pb_1_clicked();
  void pb_cerrar_clicked() { close_window(); }

 protected:
  w_importar_una_empresa(const Text& titulo, const char* formulario, ArchivoDeTablas::Clase clase);
  virtual void ofrecer_copias() {}  // offers to save the imported tables as files
  // Filled when the window opens and kept until the user starts the import. Derived classes read
  // its tables in ofrecer_copias.
  EmpresaImportada empresa_;

 private:
  void wf_importar(const Text& as_rutaalarchivozip);
  int wf_insertar_en_base_de_datos();  // 1 when the company is stored, -2 when its id is taken, else -1
  int wf_mensaje(int ai_posicion, const Text& as_texto);
  void proponer_otro_id(const Text& ocupado);

  const ArchivoDeTablas::Clase clase_;
  PictureButton pb_1{*this, "pb_1", "Import.jpg", "Importar la empresa (F11)", {18, 20, 174, 152}};
  PictureButton pb_cerrar{*this, "pb_cerrar", "Cancel.jpg", "Cerrar sin importar", {192, 20, 174, 152}};
  // Initialized in the constructor, unlike the other controls, because its form depends on the
  // version.
  DataWindow dw_1;
  StaticText st_mensaje1{*this, "st_mensaje1", "", {18, 1640, 1554, 88}};
  StaticText st_mensaje2{*this, "st_mensaje2", "", {1600, 1640, 1549, 88}};
};

class w_importar_una_empresa_version_2 : public w_importar_una_empresa {
  Q_OBJECT

 public:
  w_importar_una_empresa_version_2()
      : w_importar_una_empresa("Importar datos de versión 2 (*.KC2)", "d_importacion_datos_una_empresa_v2",
                               ArchivoDeTablas::Clase::Empresa) {}
};

class w_importar_una_empresa_version_1 : public w_importar_una_empresa {
  Q_OBJECT

 public:
  w_importar_una_empresa_version_1()
      : w_importar_una_empresa("Importar datos de versión 1 (*.KCZ)", "d_importacion_datos_una_empresa",
                               ArchivoDeTablas::Clase::EmpresaDeVersion1) {}

 private:
  void ofrecer_copias() override;
};
