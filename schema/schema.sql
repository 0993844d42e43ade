-- The tables of the program.
--
-- Archives store rows without column names, so the columns must keep their order. Only keys are NOT NULL and
-- nothing has a default, because a missing value has a meaning of its own. common/codigos_de_documentos.h
-- explains the codes of documents and of their types.

CREATE TABLE parametros (
  id           INTEGER NOT NULL,
  sitio_remoto VARCHAR(1),
  ultima_llave VARCHAR(9)
);

CREATE TABLE tipos_de_cuenta (
  id_tipo_de_cuenta VARCHAR(32) NOT NULL,
  nombre_corto      VARCHAR(20),
  nombre            VARCHAR(120),
  nombre_largo      VARCHAR(255),
  clasificacion     INTEGER,
  signo             INTEGER
);

CREATE TABLE clientes_y_proveedores (
  nit                    VARCHAR(20) NOT NULL,
  razon_social           VARCHAR(120),
  nombre_comercial       VARCHAR(120),
  porcentaje_retencion   NUMERIC(15, 2),
  factor_otros_impuestos NUMERIC(15, 8),
  pequeno_contribuyente  VARCHAR(1)
);

CREATE TABLE empresas (
  id_empresa            VARCHAR(10) NOT NULL,
  nombre_corto          VARCHAR(20),
  nombre                VARCHAR(120),
  nombre_largo          VARCHAR(255),
  nit                   VARCHAR(30),
  periodos_por_ano      INTEGER,
  mascara_de_cuenta     VARCHAR(20),
  sq_documentos         INTEGER,
  sq_anos_fiscales      INTEGER,
  mes_fiscal_inicial    INTEGER,
  sq_periodos_mensuales INTEGER,
  empresa_activa        VARCHAR(1),
  regimen_isr           INTEGER,
  tasa_isr              NUMERIC(15, 2),
  representante         VARCHAR(120),
  representante_es      VARCHAR(1),
  dodavivu_nombre       VARCHAR(120),
  dodavivu_registro     VARCHAR(25),
  dodavivu_email        VARCHAR(120),
  autoridad_fiscal      VARCHAR(120),
  ciudad                VARCHAR(120),
  iso_pais              VARCHAR(2),
  dodavivu_calidad      VARCHAR(50),
  normas_contables      VARCHAR(250)
);

CREATE TABLE sucursales (
  id_sucursal VARCHAR(32) NOT NULL,
  idf_empresa VARCHAR(10),
  sucursal    VARCHAR(10),
  nombre      VARCHAR(256),
  activa      VARCHAR(1)
);

CREATE TABLE periodos_anuales (
  id_periodo_anual VARCHAR(32) NOT NULL,
  idf_empresa      VARCHAR(10),
  ano              VARCHAR(10),
  nombre_corto     VARCHAR(20),
  nombre           VARCHAR(120),
  nombre_largo     VARCHAR(255),
  ano_fiscal_legal INTEGER,
  tasa_de_iva      NUMERIC(15, 2)
);

CREATE TABLE periodos_mensuales (
  id_periodo_mensual   VARCHAR(32) NOT NULL,
  idf_periodo_anual    VARCHAR(32),
  nombre_corto         VARCHAR(20),
  nombre               VARCHAR(120),
  nombre_largo         VARCHAR(255),
  correlativo          INTEGER,
  mes                  DATE,
  periodo_abierto      VARCHAR(1),
  secuencia            INTEGER,
  sq_doctos_en_periodo INTEGER,
  tasa_de_iva          NUMERIC(15, 2),
  idps                 NUMERIC(15, 2),
  idpr                 NUMERIC(15, 2),
  idpd                 NUMERIC(15, 2),
  idpo                 NUMERIC(15, 2)
);

CREATE TABLE cuentas_contables (
  id_cuenta_contable VARCHAR(32) NOT NULL,
  idf_tipo_de_cuenta VARCHAR(32),
  idf_empresa        VARCHAR(10),
  cuenta             VARCHAR(20),
  nombre             VARCHAR(120),
  descripcion        VARCHAR(120),
  es_cuenta_de_iva   VARCHAR(1),
  uso_de_la_cuenta   VARCHAR(2),
  es_cuenta_de_isr   VARCHAR(1),
  cuenta_activa      VARCHAR(1),
  nivel_de_la_cuenta INTEGER,
  idf_sucursal       VARCHAR(32)
);

CREATE TABLE cuentasbancarias (
  id_cuentabancaria   VARCHAR(32) NOT NULL,
  idf_empresa         VARCHAR(10),
  cuentabancaria      VARCHAR(10),
  nombre              VARCHAR(256),
  idf_cuenta_contable VARCHAR(32)
);

CREATE TABLE saldos_mensuales (
  idf_periodo_mensual VARCHAR(32) NOT NULL,
  idf_cuenta_contable VARCHAR(32) NOT NULL,
  saldo               NUMERIC(15, 2)
);

CREATE TABLE origenes_de_los_documentos (
  id_origen_de_documento VARCHAR(32) NOT NULL,
  idf_empresa            VARCHAR(10),
  abreviatura            VARCHAR(5),
  nombre_corto           VARCHAR(20),
  nombre                 VARCHAR(120),
  nombre_largo           VARCHAR(255),
  signo                  INTEGER,
  tipo                   INTEGER
);

CREATE TABLE documentos (
  id_documento                    VARCHAR(32) NOT NULL,
  idf_empresa                     VARCHAR(10),
  idf_grupo1                      VARCHAR(32),
  idf_grupo2                      VARCHAR(32),
  idf_cuenta_contable_docto       VARCHAR(32),
  idf_cuenta_contable_iva         VARCHAR(32),
  idf_cuenta_contable_isr         VARCHAR(32),
  signo_grupo1                    INTEGER,
  signo_grupo2                    INTEGER,
  signo_contable                  INTEGER,
  abreviatura                     VARCHAR(5),
  nombre_corto                    VARCHAR(20),
  nombre                          VARCHAR(120),
  nombre_largo                    VARCHAR(255),
  forma_que_afecta_iva            VARCHAR(1),
  usa_librado                     VARCHAR(1),
  usa_valor                       VARCHAR(1),
  usa_tasa_de_cambio              VARCHAR(1),
  usa_nit                         VARCHAR(1),
  usa_serie                       VARCHAR(1),
  usa_referencia                  VARCHAR(1),
  color_rgb                       INTEGER,
  incluir_en_cxc                  VARCHAR(1),
  incluir_en_cxp                  VARCHAR(1),
  calcular_retencion              VARCHAR(1),
  es_cheque                       VARCHAR(1),
  usa_comentario                  VARCHAR(1),
  usa_descripcion                 VARCHAR(1),
  usa_isr                         VARCHAR(1),
  forma_aplicar_valor             INTEGER,
  requiere_librado                VARCHAR(1),
  requiere_valor                  VARCHAR(1),
  requiere_tasa_de_cambio         VARCHAR(1),
  requiere_nit                    VARCHAR(1),
  requiere_serie                  VARCHAR(1),
  requiere_referencia             VARCHAR(1),
  requiere_comentario             VARCHAR(1),
  requiere_descripcion            VARCHAR(1),
  requiere_isr                    VARCHAR(1),
  signo_cxp                       INTEGER,
  signo_cxc                       INTEGER,
  idf_cuenta_contable_complemento VARCHAR(32),
  calcular_retencion_credito      VARCHAR(1),
  idf_cuenta_contable_isr_credito VARCHAR(32),
  signo_isr                       INTEGER,
  signo_isr_credito               INTEGER,
  inicial_serie                   VARCHAR(10),
  activo                          VARCHAR(1),
  poliza_resumen                  INTEGER,
  descripcion_resumen             VARCHAR(256),
  usa_nombre                      VARCHAR(1),
  requiere_nombre                 VARCHAR(1),
  usa_sucursal                    VARCHAR(1),
  requiere_sucursal               VARCHAR(1),
  idf_cuentabancaria              VARCHAR(32),
  solo_cierre_y_apertura          VARCHAR(1)
);

CREATE TABLE documentos_contables (
  id_documento_contable     VARCHAR(32) NOT NULL,
  idf_documento             VARCHAR(32),
  idf_periodo_mensual       VARCHAR(32),
  idf_nit                   VARCHAR(20),
  idf_documento_anulacion   VARCHAR(32),
  referencia                VARCHAR(10),
  serie                     VARCHAR(10),
  numero                    VARCHAR(20),
  valor                     NUMERIC(15, 2),
  fecha                     DATE,
  librado                   VARCHAR(120),
  fecha_de_operacion        TIMESTAMP,
  descripcion               VARCHAR(240),
  descripcion_larga         VARCHAR(1024),
  tasa_de_cambio            NUMERIC(15, 6),
  secuencia_mes_fiscal      INTEGER,
  retencion_isr             NUMERIC(15, 2),
  nombre_comercial          VARCHAR(120),
  otros_impuestos           NUMERIC(15, 2),
  bienes                    NUMERIC(15, 2),
  servicios                 NUMERIC(15, 2),
  importaciones             NUMERIC(15, 2),
  importacion_o_exportacion VARCHAR(1),
  exportaciones             NUMERIC(15, 2),
  combustibles              NUMERIC(15, 2),
  estado_del_documento      VARCHAR(1),
  sucursal                  VARCHAR(10),
  idf_sucursal              VARCHAR(32),
  usuario                   VARCHAR(20),
  idf_periodo_conciliacion  VARCHAR(32),
  galoness                  NUMERIC(15, 2),
  galonesr                  NUMERIC(15, 2),
  galonesd                  NUMERIC(15, 2),
  galoneso                  NUMERIC(15, 2),
  idps                      NUMERIC(15, 2),
  idpr                      NUMERIC(15, 2),
  idpd                      NUMERIC(15, 2),
  idpo                      NUMERIC(15, 2)
);

CREATE TABLE detalles_de_diario (
  id_detalle_de_diario   VARCHAR(32) NOT NULL,
  idf_cuenta_contable    VARCHAR(32),
  idf_documento_contable VARCHAR(32),
  descripcion            VARCHAR(240),
  descripcion_larga      VARCHAR(1024),
  cantidad               NUMERIC(15, 2),
  marca_de_tiempo        VARCHAR(20)
);

CREATE TABLE usuarios (
  id_usuario VARCHAR(20) NOT NULL,
  nombre     VARCHAR(60),
  password   VARCHAR(256),
  opciones   VARCHAR(1024)
);

CREATE TABLE usuarios_empresas (
  idf_usuario     VARCHAR(20) NOT NULL,
  idf_empresa     VARCHAR(10) NOT NULL,
  nivel_de_acceso VARCHAR(1)
);

CREATE TABLE empresas_cyp (
  idf_empresa            VARCHAR(10) NOT NULL,
  idf_nit                VARCHAR(20) NOT NULL,
  idf_documento_contable VARCHAR(32)
);

CREATE TABLE notas (
  id_nota     VARCHAR(32) NOT NULL,
  texto       VARCHAR(5000),
  idf_empresa VARCHAR(10),
  titulo      VARCHAR(120),
  es_aviso    VARCHAR(1)
);

CREATE TABLE grupos_de_empresas (
  id_grupo_de_empresas VARCHAR(32) NOT NULL,
  nombre_corto         VARCHAR(20),
  nombre               VARCHAR(120),
  nombre_largo         VARCHAR(255),
  nit                  VARCHAR(30),
  mascara_de_cuenta    VARCHAR(20),
  representante        VARCHAR(120),
  representante_es     VARCHAR(1),
  dodavivu_nombre      VARCHAR(120),
  dodavivu_registro    VARCHAR(25),
  autoridad_fiscal     VARCHAR(120),
  ciudad               VARCHAR(120),
  dodavivu_calidad     VARCHAR(50)
);

CREATE TABLE miembros_grupo_empresas (
  idf_empresa           VARCHAR(10) NOT NULL,
  idf_grupo_de_empresas VARCHAR(32) NOT NULL,
  es_miembro            VARCHAR(1)
);

-- Keys and indexes come last, so that tests and benchmarks can fill the tables before, which is faster. Only
-- the primary keys are unique.

ALTER TABLE parametros                 ADD PRIMARY KEY (id);
ALTER TABLE tipos_de_cuenta            ADD PRIMARY KEY (id_tipo_de_cuenta);
ALTER TABLE clientes_y_proveedores     ADD PRIMARY KEY (nit);
ALTER TABLE empresas                   ADD PRIMARY KEY (id_empresa);
ALTER TABLE sucursales                 ADD PRIMARY KEY (id_sucursal);
ALTER TABLE periodos_anuales           ADD PRIMARY KEY (id_periodo_anual);
ALTER TABLE periodos_mensuales         ADD PRIMARY KEY (id_periodo_mensual);
ALTER TABLE cuentas_contables          ADD PRIMARY KEY (id_cuenta_contable);
ALTER TABLE cuentasbancarias           ADD PRIMARY KEY (id_cuentabancaria);
ALTER TABLE saldos_mensuales           ADD PRIMARY KEY (idf_periodo_mensual, idf_cuenta_contable);
ALTER TABLE origenes_de_los_documentos ADD PRIMARY KEY (id_origen_de_documento);
ALTER TABLE documentos                 ADD PRIMARY KEY (id_documento);
ALTER TABLE documentos_contables       ADD PRIMARY KEY (id_documento_contable);
ALTER TABLE detalles_de_diario         ADD PRIMARY KEY (id_detalle_de_diario);
ALTER TABLE usuarios                   ADD PRIMARY KEY (id_usuario);
ALTER TABLE usuarios_empresas          ADD PRIMARY KEY (idf_usuario, idf_empresa);
ALTER TABLE empresas_cyp               ADD PRIMARY KEY (idf_empresa, idf_nit);
ALTER TABLE notas                      ADD PRIMARY KEY (id_nota);
ALTER TABLE grupos_de_empresas         ADD PRIMARY KEY (id_grupo_de_empresas);
ALTER TABLE miembros_grupo_empresas    ADD PRIMARY KEY (idf_empresa, idf_grupo_de_empresas);

-- Only these references are enforced: other columns may refer to deleted rows.
ALTER TABLE sucursales           ADD FOREIGN KEY (idf_empresa)                     REFERENCES empresas (id_empresa);
ALTER TABLE periodos_anuales     ADD FOREIGN KEY (idf_empresa)                     REFERENCES empresas (id_empresa);
ALTER TABLE periodos_mensuales   ADD FOREIGN KEY (idf_periodo_anual)               REFERENCES periodos_anuales (id_periodo_anual);
ALTER TABLE cuentas_contables    ADD FOREIGN KEY (idf_empresa)                     REFERENCES empresas (id_empresa);
ALTER TABLE cuentas_contables    ADD FOREIGN KEY (idf_sucursal)                    REFERENCES sucursales (id_sucursal);
ALTER TABLE cuentasbancarias     ADD FOREIGN KEY (idf_empresa)                     REFERENCES empresas (id_empresa);
ALTER TABLE cuentasbancarias     ADD FOREIGN KEY (idf_cuenta_contable)             REFERENCES cuentas_contables (id_cuenta_contable) ON DELETE SET NULL;
ALTER TABLE saldos_mensuales     ADD FOREIGN KEY (idf_periodo_mensual)             REFERENCES periodos_mensuales (id_periodo_mensual);
ALTER TABLE saldos_mensuales     ADD FOREIGN KEY (idf_cuenta_contable)             REFERENCES cuentas_contables (id_cuenta_contable);
ALTER TABLE documentos           ADD FOREIGN KEY (idf_empresa)                     REFERENCES empresas (id_empresa);
ALTER TABLE documentos           ADD FOREIGN KEY (idf_cuenta_contable_docto)       REFERENCES cuentas_contables (id_cuenta_contable) ON DELETE SET NULL;
ALTER TABLE documentos           ADD FOREIGN KEY (idf_cuenta_contable_iva)         REFERENCES cuentas_contables (id_cuenta_contable) ON DELETE SET NULL;
ALTER TABLE documentos           ADD FOREIGN KEY (idf_cuenta_contable_isr)         REFERENCES cuentas_contables (id_cuenta_contable) ON DELETE SET NULL;
ALTER TABLE documentos           ADD FOREIGN KEY (idf_cuenta_contable_complemento) REFERENCES cuentas_contables (id_cuenta_contable) ON DELETE SET NULL;
ALTER TABLE documentos           ADD FOREIGN KEY (idf_cuenta_contable_isr_credito) REFERENCES cuentas_contables (id_cuenta_contable) ON DELETE SET NULL;
ALTER TABLE documentos_contables ADD FOREIGN KEY (idf_sucursal)                    REFERENCES sucursales (id_sucursal);
ALTER TABLE documentos_contables ADD FOREIGN KEY (idf_documento)                   REFERENCES documentos (id_documento);
ALTER TABLE documentos_contables ADD FOREIGN KEY (idf_periodo_mensual)             REFERENCES periodos_mensuales (id_periodo_mensual);
ALTER TABLE detalles_de_diario   ADD FOREIGN KEY (idf_cuenta_contable)             REFERENCES cuentas_contables (id_cuenta_contable);
ALTER TABLE detalles_de_diario   ADD FOREIGN KEY (idf_documento_contable)          REFERENCES documentos_contables (id_documento_contable) ON DELETE CASCADE;
ALTER TABLE usuarios_empresas    ADD FOREIGN KEY (idf_usuario)                     REFERENCES usuarios (id_usuario) ON DELETE CASCADE;

-- Finds the documents of a party in all companies.
CREATE INDEX documentos_por_nit ON documentos_contables (idf_nit);
-- Finds a party's last document of one type.
CREATE DESCENDING INDEX documentos_por_nit_y_tipo ON documentos_contables (idf_nit, idf_documento, fecha_de_operacion);
-- Finds documents of one type with the number that the user is entering. common/documentos_repetidos.cpp
-- compares numbers by the same expression.
CREATE INDEX documentos_por_tipo_y_numero ON documentos_contables COMPUTED BY (
  idf_documento || ' ' || UPPER(REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(
    ' ' || COALESCE(serie, '') || '/ ' || NULLIF(numero, ''), '-', ' '),
    ' 00000000', ' '), ' 0000', ' '), ' 00', ' '), ' 0', ' '), ' ', '')));
-- Finds the highest entry number of a month.
CREATE DESCENDING INDEX documentos_por_secuencia ON documentos_contables (idf_periodo_mensual, secuencia_mes_fiscal);
-- Finds NITs that differ only in dashes, blanks, and upper and lower case.
CREATE INDEX nits_sin_guiones ON clientes_y_proveedores COMPUTED BY (UPPER(REPLACE(REPLACE(nit, '-', ''), ' ', '')));
-- Finds documents without a state, which the program repairs at each start.
CREATE INDEX documentos_por_estado ON documentos_contables COMPUTED BY (NULLIF(estado_del_documento, ''));
