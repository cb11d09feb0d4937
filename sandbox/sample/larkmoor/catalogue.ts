import type { Rows } from '../store';
import { id, inBusiness, STANDARD_TAX } from './business';
import { ENGINEERS, memberId } from './team';

const SUPPLIERS = {
  severn: { name: 'Severnside Plumbing Supplies', contact: 'Dev Anand Rao', domain: 'severnside' },
  norrick: { name: 'Norrick Boilers Trade Counter', contact: 'Leah Summers', domain: 'norrick' },
  copper: { name: 'Copperline Merchants', contact: 'Tony Garrett', domain: 'copperline' },
  bath: { name: 'Weir & Dole Bathrooms', contact: 'Fiona Dole', domain: 'weiranddole' },
} as const;
export type SupplierKey = keyof typeof SUPPLIERS;

/** The last two are how many lie in the main store and in each van. */
export type StockItem = readonly [
  name: string,
  sku: string,
  cost: number,
  price: number,
  from: SupplierKey,
  store: number,
  van: number,
];

/** Used up on jobs: bought by the metre, litre or piece. */
export const MATERIALS = {
  pipe15: ['Copper pipe 15 mm', 'CU-15', 3.1, 5.4, 'copper', 84, 12],
  pipe22: ['Copper pipe 22 mm', 'CU-22', 5.8, 9.6, 'copper', 46, 6],
  elbow: ['Compression elbow 15 mm', 'CE-15', 1.35, 3.2, 'copper', 60, 10],
  isolator: ['Isolating valve 15 mm', 'IV-15', 1.9, 5, 'copper', 48, 8],
  stopcock: ['Stopcock 15 mm', 'SC-15', 6.4, 14.5, 'copper', 9, 1],
  trv: ['Thermostatic radiator valve', 'TRV-15', 11.2, 24, 'severn', 31, 4],
  lockshield: ['Lockshield valve', 'LSV-15', 4.3, 10.5, 'severn', 27, 4],
  inhibitor: ['System inhibitor, 1 l', 'SI-1', 9.8, 19.5, 'severn', 22, 2],
  cleaner: ['System cleaner, 1 l', 'SYC-1', 10.4, 21, 'severn', 3, 1],
  filter: ['Magnetic filter 22 mm', 'MF-22', 58, 112, 'severn', 6, 1],
  fillValve: ['Cistern fill valve', 'CFV-2', 7.6, 18, 'bath', 14, 2],
  waste: ['Basin waste and trap', 'BWT-32', 8.2, 19, 'bath', 11, 1],
  flexi: ['Flexible tap connector', 'FTC-15', 3.4, 8, 'bath', 38, 4],
  cartridge: ['Shower cartridge', 'SHC-7', 24, 48, 'bath', 2, 0],
  vessel: ['Expansion vessel 12 l', 'EV-12', 31, 66, 'norrick', 4, 0],
  electrode: ['Ignition electrode', 'NB-1107', 16.5, 36, 'norrick', 8, 1],
  seal: ['Burner door seal', 'NB-1131', 7.9, 18, 'norrick', 19, 3],
  diverter: ['Diverter valve', 'NB-2040', 74, 138, 'norrick', 1, 0],
  element: ['Immersion element 27 inch', 'IE-27', 17.5, 39, 'severn', 5, 0],
} as const satisfies Record<string, StockItem>;
type MaterialKey = keyof typeof MATERIALS;

/** Sold as they are. */
export const PRODUCTS = {
  combi: ['Norrick 30 combi boiler', 'NB-30C', 795, 1180, 'norrick', 2, 0],
  system: ['Norrick 24 system boiler', 'NB-24S', 720, 1060, 'norrick', 1, 0],
  cylinder: ['Unvented cylinder 210 l', 'UC-210', 640, 935, 'severn', 1, 0],
  radiator: ['Double radiator 600 × 1000', 'DR-610', 74, 138, 'severn', 12, 0],
  towelRail: ['Towel radiator, chrome', 'TR-500', 69, 145, 'bath', 3, 0],
  thermostat: ['Wireless room thermostat', 'WRT-1', 82, 149, 'norrick', 7, 1],
  alarm: ['Carbon monoxide alarm', 'COA-10', 13.5, 28, 'severn', 36, 4],
  kitchenTap: ['Kitchen mixer tap', 'KMT-2', 46, 95, 'bath', 5, 1],
  outsideTap: ['Outside tap kit', 'OTK-1', 12, 27.5, 'copper', 9, 1],
  macerator: ['Macerator pump', 'MAC-3', 248, 390, 'bath', 0, 0],
} as const satisfies Record<string, StockItem>;
type ProductKey = keyof typeof PRODUCTS;

const SERVICES = {
  boilerService: { name: 'Annual boiler service', category: 'Servicing', price: 95 },
  gasRecord: { name: 'Landlord gas safety record', category: 'Servicing', price: 85 },
  callOut: { name: 'Call-out with the first hour', category: 'Repairs', price: 98 },
  emergency: { name: 'Emergency call-out, out of hours', category: 'Repairs', price: 185 },
  labour: { name: 'Engineer’s time', category: 'Labour', price: 68, hourly: true },
  mate: { name: 'Apprentice’s time', category: 'Labour', price: 30, hourly: true },
  fitRadiator: { name: 'Fitting a radiator', category: 'Heating', price: 125 },
  fitBoiler: { name: 'Boiler installation', category: 'Heating', price: 890 },
  fitCylinder: { name: 'Cylinder change', category: 'Heating', price: 430 },
  flush: { name: 'Power flush', category: 'Heating', price: 460 },
  fitTap: { name: 'Fitting a tap', category: 'Plumbing', price: 85 },
  survey: { name: 'Visit for a quote', category: 'Office', price: 0, internal: true },
} as const;
type ServiceKey = keyof typeof SERVICES;

const BEYOND_MARCUS = ['fitBoiler', 'fitCylinder', 'flush'];

/** So much of a catalogue item, as bundles, jobs and invoices hold it. */
export interface CatalogueItem {
  type: 'material' | 'product' | 'service';
  id: string;
  name: string;
  quantity: number;
  unitPrice: number;
  unitCost: number;
}

export function material(key: MaterialKey, quantity = 1): CatalogueItem {
  const [name, , unitCost, unitPrice] = MATERIALS[key];
  return { type: 'material', id: id('material', key), name, quantity, unitPrice, unitCost };
}

export function product(key: ProductKey, quantity = 1): CatalogueItem {
  const [name, , unitCost, unitPrice] = PRODUCTS[key];
  return { type: 'product', id: id('product', key), name, quantity, unitPrice, unitCost };
}

export function service(key: ServiceKey, quantity = 1): CatalogueItem {
  const { name, price } = SERVICES[key];
  return { type: 'service', id: id('service', key), name, quantity, unitPrice: price, unitCost: 0 };
}

const BUNDLES = [
  {
    key: 'boiler',
    name: 'Combi boiler, fitted',
    customer_facing_description: 'Boiler, thermostat, filter and installation, with the old one taken away.',
    items: [product('combi'), product('thermostat'), material('filter'), service('fitBoiler')],
    plan: 'care',
    plan_discount_percent: 50,
    is_active: true,
  },
  {
    key: 'cylinder',
    name: 'Hot water cylinder, fitted',
    customer_facing_description: 'Cylinder, valves and a day’s work.',
    items: [product('cylinder'), material('pipe22', 4), material('isolator', 2), service('fitCylinder')],
    is_active: true,
  },
  {
    key: 'let',
    name: 'Let-ready check',
    customer_facing_description: 'Gas safety record, boiler service and a carbon monoxide alarm.',
    items: [service('gasRecord'), service('boilerService'), product('alarm')],
    is_active: true,
  },
  {
    key: 'bathroom',
    name: 'Towel radiator, fitted',
    customer_facing_description: null,
    items: [product('towelRail'), material('trv'), material('lockshield'), service('fitRadiator')],
    is_active: false,
  },
];

export const catalogue: Rows = {
  suppliers: Object.entries(SUPPLIERS).map(([key, { name, contact, domain }], place) => ({
    id: id('supplier', key),
    ...inBusiness,
    name,
    contact_name: contact,
    email: `hello@${domain}.example`,
    order_email: `orders@${domain}.example`,
    phone: `+44 117 496 0${500 + place}`,
    notes: key === 'norrick' ? 'Order by three, on the van at seven.' : null,
    is_active: true,
  })),
  services: Object.entries(SERVICES).map(([key, service]) => ({
    id: id('service', key),
    ...inBusiness,
    name: service.name,
    category: service.category,
    default_price: service.price,
    pricing_unit: 'hourly' in service ? 'hourly' : 'fixed',
    is_internal: 'internal' in service,
    is_active: true,
    tax_rate_id: STANDARD_TAX.taxRateId,
  })),
  service_capabilities: ENGINEERS.flatMap((engineer) =>
    Object.entries(SERVICES)
      .filter(([key]) => engineer !== 'marcus' || !BEYOND_MARCUS.includes(key))
      .map(([key]) => ({
        ...inBusiness,
        team_member_id: memberId(engineer),
        service_id: id('service', key),
      })),
  ),
  bundles: BUNDLES.map(({ key, plan, ...bundle }) => ({
    id: id('bundle', key),
    ...inBusiness,
    ...bundle,
    items: bundle.items.map(({ unitCost, ...item }) => item),
    maintenance_plan_id: plan ? id('plan', plan) : null,
    plan_discount_percent: bundle.plan_discount_percent ?? 0,
  })),
};
