/**
 * Describes as plain data which kinds of record can be imported and which columns they are read
 * from. A target lists its fields, the field that identifies a record and, for some, a link to the
 * record it belongs to. The column mapping compares normalised headers with the aliases, and the
 * preview then reads cells by field type and names problems by label. The order of the fields
 * counts: those listed first are first to claim a column, so a header that suits two fields goes
 * to the earlier one.
 */
export interface ImportField {
  /**
   * Names the field both in the column mapping and in the values of a preview row, so it must be
   * unique within its target, the link field's key included.
   */
  key: string;
  /**
   * Begins the error text, as in "Sale price is not a number".
   */
  label: string;
  /**
   * Decides how a cell is read: number and email are checked, tags are split into a list, and text
   * and phone are taken as they stand, trimmed.
   */
  type: 'text' | 'email' | 'phone' | 'number' | 'tags';
  /**
   * Present or absent, never false. An empty cell in such a field gives the row an error.
   */
  required?: true;
  /** Headers that name the field, in lower case without punctuation. */
  aliases: readonly string[];
}

/** The column that names the record which the imported one belongs to. */
export interface ImportLinkField {
  /**
   * Shares the column mapping with the field keys, so it must differ from them.
   */
  key: string;
  label: string;
  entity: string;
  aliases: readonly string[];
}

export interface ImportTarget {
  key: string;
  label: string;
  noun: string;
  /** Two rows with the same value here are the same record. */
  matchField: string;
  /**
   * When set, the search for duplicates is skipped: one customer may have two jobs with the same
   * title.
   */
  allowRepeats?: true;
  /**
   * When present, it is offered for mapping ahead of the fields, and a row that leaves it empty
   * gets an error.
   */
  linkField?: ImportLinkField;
  /**
   * Must include the one that matchField names, or no duplicate could ever be found.
   */
  fields: readonly ImportField[];
}

export const IMPORT_MAX_ROWS = 2000;

/**
 * The aliases come as one text, split at a comma followed by one space; a missing space would join
 * two of them into one. Write them as normalised headers look: "E-mail" is compared as "e mail",
 * so an alias with a hyphen could not match it exactly.
 */
function field(
  key: string,
  label: string,
  type: ImportField['type'],
  aliases: string,
  required?: 'required',
): ImportField {
  return { key, label, type, ...(required && { required: true }), aliases: aliases.split(', ') };
}

/**
 * The targets that link to a customer differ only in the headers they accept, so these are the one
 * parameter.
 */
const customerLink = (aliases: string): ImportLinkField => ({
  key: 'customer',
  label: 'Customer',
  entity: 'customer',
  aliases: aliases.split(', '),
});

/**
 * Shared by the targets whose notes answer to the same headers; customers have their own, which
 * also accepts "description".
 */
const notes = field('notes', 'Notes', 'text', 'notes, note, comments');

/**
 * In services "description" is an alias of both name and description. A file with that header
 * alone fills name, which stands first and is required.
 */
export const IMPORT_TARGETS: readonly ImportTarget[] = [
  {
    key: 'customers',
    label: 'Customers',
    noun: 'customer',
    matchField: 'email',
    fields: [
      field(
        'fullName',
        'Name',
        'text',
        'name, full name, customer, customer name, client, client name, contact, contact name, company, company name',
        'required',
      ),
      field('email', 'Email', 'email', 'email, email address, e mail, customer email, client email'),
      field('phone', 'Phone', 'phone', 'phone, phone number, telephone, tel, mobile, cell, contact number'),
      field('notes', 'Notes', 'text', 'notes, note, comments, description'),
      field('tags', 'Tags', 'tags', 'tags, tag, labels, categories'),
    ],
  },
  {
    key: 'products',
    label: 'Products',
    noun: 'product',
    matchField: 'sku',
    fields: [
      field('name', 'Name', 'text', 'name, product, product name, item, item name, description', 'required'),
      field('sku', 'SKU', 'text', 'sku, code, item code, product code, part number'),
      field(
        'unitPrice',
        'Sale price',
        'number',
        'price, unit price, sale price, sell price, retail price, rate',
        'required',
      ),
      field('costPrice', 'Cost price', 'number', 'cost, cost price, buy price, wholesale, trade price'),
    ],
  },
  {
    key: 'materials',
    label: 'Materials',
    noun: 'material',
    matchField: 'sku',
    fields: [
      field(
        'name',
        'Name',
        'text',
        'name, material, material name, item, item name, description',
        'required',
      ),
      field('sku', 'SKU', 'text', 'sku, code, item code, part number'),
      field(
        'unitCost',
        'Unit cost',
        'number',
        'cost, unit cost, price, unit price, buy price, trade price',
        'required',
      ),
      field('unit', 'Unit', 'text', 'unit, uom, unit of measure, measure'),
    ],
  },
  {
    key: 'services',
    label: 'Services',
    noun: 'service',
    matchField: 'name',
    fields: [
      field('name', 'Name', 'text', 'name, service, service name, item, description', 'required'),
      field('defaultPrice', 'Price', 'number', 'price, default price, rate, unit price, sale price'),
      field('description', 'Description', 'text', 'description, notes, details'),
    ],
  },
  {
    key: 'properties',
    label: 'Properties',
    noun: 'property',
    matchField: 'addressLine1',
    allowRepeats: true,
    linkField: customerLink(
      'customer, customer email, customer name, client, client email, client name, email, account',
    ),
    fields: [
      field(
        'addressLine1',
        'Address line 1',
        'text',
        'address, address 1, address line 1, street, street address, line 1',
        'required',
      ),
      field('addressLine2', 'Address line 2', 'text', 'address 2, address line 2, line 2, apartment, unit'),
      field('city', 'City', 'text', 'city, town, suburb'),
      field('region', 'Region', 'text', 'region, state, county, province'),
      field('postalCode', 'Postcode', 'text', 'postcode, post code, postal code, zip, zip code'),
      field('country', 'Country', 'text', 'country, country code'),
      field('label', 'Label', 'text', 'label, name, property, property name, site, site name'),
      notes,
    ],
  },
  {
    key: 'jobs',
    label: 'Job history',
    noun: 'job',
    matchField: 'title',
    allowRepeats: true,
    linkField: customerLink(
      'customer, customer email, customer name, client, client email, client name, email',
    ),
    fields: [
      field('title', 'Title', 'text', 'title, job, job title, description, summary, work', 'required'),
      field('description', 'Description', 'text', 'description, details, notes, work done'),
      field(
        'scheduledStart',
        'Date',
        'text',
        'date, job date, scheduled, scheduled date, start, start date, completed',
      ),
    ],
  },
  {
    key: 'warehouses',
    label: 'Warehouses',
    noun: 'warehouse',
    matchField: 'name',
    fields: [
      field('name', 'Name', 'text', 'name, warehouse, warehouse name, location, store, depot', 'required'),
    ],
  },
  {
    key: 'vehicles',
    label: 'Fleet',
    noun: 'vehicle',
    matchField: 'licensePlate',
    fields: [
      field(
        'name',
        'Name',
        'text',
        'name, vehicle, vehicle name, van, truck, unit, fleet number',
        'required',
      ),
      field('make', 'Make', 'text', 'make, manufacturer, brand'),
      field('model', 'Model', 'text', 'model'),
      field('year', 'Year', 'number', 'year, model year'),
      field(
        'licensePlate',
        'Registration',
        'text',
        'registration, reg, plate, licence plate, license plate, number plate',
      ),
      field('vin', 'VIN', 'text', 'vin, chassis, chassis number'),
      field('currentMileage', 'Mileage', 'number', 'mileage, miles, odometer, km, kilometres'),
      notes,
    ],
  },
];
