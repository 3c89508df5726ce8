import type { ProcessStartRequest } from '@/areas/workflow/records'
import type { DictOption } from '@/service/records'

/** What the server says of one field of an online form. */
export interface FieldSchema {
  /** How it is entered. "tab" is a table of its own below the form, which phones leave out. */
  view?: string | null
  title?: string | null
  order?: number | null
  /** The column's type: "number", "integer", "string" … */
  type?: string | null
  enum?: (Omit<DictOption, 'value'> & { value: string | number })[] | null
  /** "only" for a value that no other record has, "z" for a whole number, else a regular expression. */
  pattern?: string | null
  ui?: { widgetattrs?: { disabled?: number | string } } | null
  /** The report that a "popup" field is filled from: its code, its columns, and the fields that take them in turn. */
  code?: string | null
  orgFields?: string | null
  destFields?: string | null
}

/** A form that the server draws up for one of its tables. */
export interface OnlineForm {
  head: { id: string; tableTxt: string }
  schema: { properties: Record<string, FieldSchema>; required?: string[] | null }
}

/** What is entered in an online form, by field. */
export type OnlineRecord = Record<string, any>

export interface OnlineFormEntry {
  /** The name of the form's table. */
  desformCode: string
  desformName?: string | null
}

/** A form that was laid out in the server's designer, and the process that it starts. */
export interface DesignFormFlow {
  id: string
  desformCode: string
  desformName?: string | null
  procName?: string | null
  titleExp?: string | null
  procType?: string | null
}

/** A form that was saved and not yet started. */
export interface ApprovalDraft {
  tableTxt?: string | null
  title?: string | null
  createTime?: string | null
  /** "2" for a designer form, anything else for an online form. */
  formType?: string | null
  tableCode?: string | null
  designId?: string | null
  formTableName?: string | null
  dataId: string
}

/** What ties the data of a designer form to its process. */
export interface DesignerStart {
  desformId: string
  desformCode: string
  desformDataId: string
  desformName: string | null
  processName: string | null
  titleExp: string | null
  flowCode: string
}

export interface ReportColumns {
  columns?: { dataIndex: string; title: string }[] | null
  cgRpConfigId: string
  cgRpConfigName?: string | null
}

/** A row of a report, by column. */
export type ReportRow = Record<string, string | number | null>

/** What was entered in a designer form. */
export interface DesignerData {
  desformCode: string
  desformDataJson: string
  onlineFormCode?: string
}

declare module '@/service/api' {
  interface Api {
    'GET /act/process/extActDesignFlowData/getDesFormFlows': DesignFormFlow[]
    'GET /joa/designform/designFormCommuse/queryOnlineFormList': OnlineFormEntry[]
    'GET /joa/app/draftList': ApprovalDraft[]

    [form: `GET /online/cgform/api/getFormItemBytbname/${string}`]: OnlineForm
    [stored: `GET /online/cgform/api/form/${string}`]: OnlineRecord
    /** The new record's id. */
    [added: `POST /online/cgform/api/form/${string}`]: Write<OnlineRecord, string>
    [edited: `PUT /online/cgform/api/form/${string}`]: Write<OnlineRecord>
    [mirrored: `POST /online/cgform/api/crazyForm/${string}`]: Write<OnlineRecord, string>
    [mirroredAgain: `PUT /online/cgform/api/crazyForm/${string}`]: Write<OnlineRecord, string>

    [columns: `GET /online/cgreport/api/getRpColumns/${string}`]: ReportColumns
    [fields: `GET /online/cgreport/api/getQueryInfo/${string}`]: { field: string; label: string }[]
    [rows: `GET /online/cgreport/api/getData/${string}`]: Paged<ReportRow>

    /** The designer's own pages. */
    [page: `GET /desform/${'add' | 'edit' | 'detail'}/${string}`]: string
    'POST /desform/data/add': Write<DesignerData, string>
    'PUT /desform/data/edit': Write<DesignerData & { id: string }, string>
    'GET /desform/data/queryById': { desformDataJson: string }
    'POST /act/process/extActDesignFlowData/add': Write<DesignerStart>
    'POST /act/process/extActDesignFlowData/saveAndStartDesFormMutilProcess': Write<DesignerStart>
    'POST /act/process/extActProcess/startDesFormMutilProcess': Write<
      ProcessStartRequest & { jsonData?: string | null },
      string
    >
  }
}
