/**
 * Declares the tables and columns a business report can be built from. Each source pairs a key and
 * a label with a table, a date column and a list of columns, and one helper builds those columns,
 * granting filtering and grouping by type. In reports.ts, sanitiseReportDefinition matches the
 * names in a definition against this list, and reportSelectColumns checks the selected ones again,
 * so adding an entry here is enough to make it selectable. The list is plain data, built once when
 * the module loads.
 */
export interface ReportColumn {
  /** The column's name in its table. */
  key: string;
  /** A text, or for two of them its key in the catalogue. */
  label: string;
  /**
   * Decides what a report may do with the column: 'money' and 'number' can be summed, so invoices
   * accept tax_rate as sumColumn while title on jobs becomes null. Selecting and sorting take a
   * column of whatever type.
   */
  type: 'text' | 'number' | 'money' | 'date' | 'status';
  /**
   * Absent rather than false when not allowed, and the sanitiser tests for true. On jobs a filter
   * on source is kept and one on title is dropped.
   */
  filterable?: true;
  /**
   * A groupBy naming a column without this becomes null. Customers have no status column, so their
   * reports are never grouped.
   */
  groupable?: true;
}

export interface ReportSource {
  /**
   * Matched exactly, so 'Jobs' finds nothing. Definitions carry this key and not the table:
   * 'expenses' reads job_expenses. Renaming a key turns definitions that hold the old one into
   * null.
   */
  key: string;
  /** A text, or for two of them its key in the catalogue. */
  label: string;
  table: string;
  /** What the report's range of dates is about. */
  dateColumn: string;
  /**
   * The order matters: a definition that names no known column gets all of these, in this order.
   */
  columns: readonly ReportColumn[];
}

function column(key: string, label: string, type: ReportColumn['type']): ReportColumn {
  // Spreading false adds nothing, so a column of another type has neither flag, not even as
  // undefined.
  return { key, label, type, ...(type === 'status' && { filterable: true, groupable: true }) };
}

/**
 * The key and type are fixed and only the label varies, as in 'Added' or 'Raised'. Sources dated
 * by another column, such as expense_date, go without it.
 */
const created = (label: string) => column('created_at', label, 'date');

/** What a business can build its own reports from: nothing else is ever read for them. */
export const REPORT_SOURCES: readonly ReportSource[] = [
  {
    key: 'jobs',
    label: 'Jobs',
    table: 'jobs',
    dateColumn: 'created_at',
    columns: [
      column('number', 'Job number', 'number'),
      column('title', 'Title', 'text'),
      column('workflow_stage_key', 'Stage', 'status'),
      column('scheduled_start', 'Scheduled', 'date'),
      created('Created'),
      column('source', 'Source', 'status'),
    ],
  },
  {
    key: 'invoices',
    label: 'Invoices',
    table: 'invoices',
    dateColumn: 'created_at',
    columns: [
      column('status', 'Status', 'status'),
      column('amount_paid', 'Paid', 'money'),
      column('discount', 'Discount', 'money'),
      column('tax_rate', 'Tax rate', 'number'),
      column('due_at', 'Due', 'date'),
      created('Created'),
    ],
  },
  {
    key: 'customers',
    label: 'Customers',
    table: 'customers',
    dateColumn: 'created_at',
    columns: [
      column('full_name', 'Name', 'text'),
      column('email', 'Email', 'text'),
      column('phone', 'Phone', 'text'),
      created('Added'),
    ],
  },
  {
    key: 'estimates',
    label: 'Estimates',
    table: 'estimates',
    dateColumn: 'created_at',
    columns: [
      column('status', 'Status', 'status'),
      column('discount', 'Discount', 'money'),
      column('deposit_amount', 'Deposit', 'money'),
      created('Created'),
    ],
  },
  {
    key: 'expenses',
    label: 'Expenses',
    table: 'job_expenses',
    dateColumn: 'created_at',
    columns: [
      column('description', 'Description', 'text'),
      column('amount', 'Amount', 'money'),
      created('Recorded'),
    ],
  },
  {
    key: 'businessExpenses',
    label: 'Business expenses',
    table: 'business_expenses',
    dateColumn: 'expense_date',
    columns: [
      column('description', 'Description', 'text'),
      column('category', 'Category', 'status'),
      column('amount', 'Amount', 'money'),
      column('expense_date', 'Date', 'date'),
    ],
  },
  {
    key: 'purchaseOrders',
    label: 'Purchase orders',
    table: 'purchase_orders',
    dateColumn: 'created_at',
    columns: [
      column('status', 'Status', 'status'),
      created('Raised'),
      column('ordered_at', 'Ordered', 'date'),
      column('received_at', 'Received', 'date'),
    ],
  },
  {
    key: 'materials',
    label: 'Materials',
    table: 'materials',
    dateColumn: 'created_at',
    columns: [
      column('name', 'Name', 'text'),
      column('sku', 'SKU', 'text'),
      column('quantity_on_hand', 'On hand', 'number'),
      column('reorder_point', 'Reorder point', 'number'),
      column('unit_cost', 'Unit cost', 'money'),
      column('is_active', 'Active', 'status'),
      created('Added'),
    ],
  },
  {
    key: 'equipmentServiceDue',
    label: 'errors.reports.equipmentServiceDue',
    table: 'equipment_service_due',
    dateColumn: 'next_due_at',
    columns: [
      column('name', 'Equipment', 'text'),
      column('brand', 'Brand', 'text'),
      column('model', 'Model', 'text'),
      column('serial_number', 'Serial number', 'text'),
      column('due_status', 'Status', 'status'),
      column('next_due_at', 'Next due', 'date'),
      column('last_serviced_at', 'Last serviced', 'date'),
      column('install_date', 'Installed', 'date'),
      column('service_interval_months', 'Interval (months)', 'number'),
      column('days_until_due', 'errors.reports.daysUntilDue', 'number'),
    ],
  },
  {
    key: 'subcontractors',
    label: 'Subcontractors',
    table: 'subcontractors',
    dateColumn: 'created_at',
    columns: [
      column('name', 'Name', 'text'),
      column('trade', 'Trade', 'status'),
      column('day_rate', 'Day rate', 'money'),
      column('insurance_expires_on', 'Insurance expires', 'date'),
      column('is_active', 'Active', 'status'),
      created('Added'),
    ],
  },
];
