-- The business's data as the app's requests meet it. The accounts (schema auth) are made before this.
--
-- Every table stands under row-level security. The rules are at the end of the file: a table with a
-- business_id is readable by that business's members, a table without one follows its parent, and the
-- few writes that the app makes without the service's own API are granted column by column.

create role anon;
create role authenticated;

create function auth.uid() returns uuid language sql stable
return nullif(current_setting('request.user_id', true), '')::uuid;

-- The business and its people

create table businesses (
  id uuid primary key default gen_random_uuid(),
  name text not null default '',
  status text not null default 'active',
  primary_color text,
  background_color text,
  language text check (language in (
    'en', 'bg', 'cs', 'da', 'de', 'el', 'es', 'et', 'fi', 'fr', 'ga', 'hr',
    'hu', 'it', 'lt', 'lv', 'mt', 'nl', 'pl', 'pt', 'ro', 'sk', 'sl', 'sv'
  )),
  vat_registered boolean,
  currency text,
  timezone text
);

create table business_preferences (
  business_id uuid primary key references businesses on delete cascade,
  card_reader_enabled boolean
);

create table business_roles (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  key text not null,
  name text not null,
  permissions text[],
  widget_permissions jsonb,
  is_office_role boolean,
  unique (business_id, key)
);

create table business_tax_rates (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  rate numeric not null,
  is_default boolean not null default false,
  archived boolean not null default false,
  sort_order integer not null default 0
);

create table team_members (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  user_id uuid references auth.users on delete set null,
  role text,
  role_id uuid references business_roles on delete set null,
  full_name text not null,
  is_active boolean not null default true,
  mobile_tabs jsonb,
  email text,
  avatar_url text,
  joined_at timestamptz,
  working_hours jsonb,
  phone text,
  address jsonb,
  next_of_kin_name text,
  next_of_kin_phone text,
  share_location_enabled boolean not null default false,
  calendar_feed_token text not null default gen_random_uuid(),
  unique (user_id, business_id)
);

create table commission_rules (
  business_id uuid references businesses on delete cascade,
  team_member_id uuid references team_members on delete cascade,
  basis text not null check (basis in ('collected', 'invoiced', 'job_profit')),
  percent numeric not null,
  is_active boolean not null default true,
  primary key (business_id, team_member_id)
);

create table time_off_requests (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  team_member_id uuid not null references team_members on delete cascade,
  start_date date not null,
  end_date date not null,
  start_time time,
  end_time time,
  reason text,
  status text not null default 'pending' check (status in ('pending', 'approved', 'declined')),
  decision_note text
);

create table route_optimizations (
  team_member_id uuid references team_members on delete cascade,
  route_date date,
  job_order uuid[],
  unrouted_job_ids uuid[],
  computed_at timestamptz,
  primary key (team_member_id, route_date)
);

-- Customers and their equipment

create table customers (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  full_name text,
  phone text,
  email text,
  notes text,
  referred_by_customer_id uuid references customers on delete set null,
  deleted_at timestamptz,
  tags text[],
  created_at timestamptz not null default now()
);

create table properties (
  id uuid primary key default gen_random_uuid(),
  label text,
  address jsonb,
  customer_id uuid not null references customers on delete cascade,
  is_primary boolean not null default false,
  notes text
);

create table customer_equipment (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  brand text,
  model text,
  serial_number text,
  customer_id uuid references customers on delete set null,
  property_id uuid references properties on delete set null,
  install_date date,
  warranty_expires_at date,
  notes text,
  service_interval_months integer,
  created_at timestamptz not null default now()
);

create table equipment_service_log (
  id uuid primary key default gen_random_uuid(),
  equipment_id uuid not null references customer_equipment on delete cascade,
  description text not null,
  serviced_at date not null
);

create table reviews (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  rating integer not null check (rating between 1 and 5),
  comment text,
  customer_id uuid not null references customers on delete cascade,
  created_at timestamptz not null default now()
);

-- Catalogue

create table suppliers (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  contact_name text,
  email text,
  order_email text,
  phone text,
  notes text,
  is_active boolean default true
);

create table materials (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  sku text,
  unit_cost numeric,
  retail_price numeric,
  supplier_id uuid references suppliers on delete set null,
  unit text,
  quantity_on_hand numeric,
  barcode text,
  is_active boolean default true,
  tax_rate_id uuid references business_tax_rates on delete set null,
  reorder_point numeric,
  markup_type text check (markup_type in ('percent', 'flat')),
  markup_value numeric
);

create table products (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  sku text,
  cost_price numeric,
  unit_price numeric,
  supplier_id uuid references suppliers on delete set null,
  quantity_on_hand numeric,
  barcode text,
  is_active boolean default true,
  tax_rate_id uuid references business_tax_rates on delete set null,
  description text,
  reorder_point numeric,
  markup_type text check (markup_type in ('percent', 'flat')),
  markup_value numeric
);

create table services (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  category text,
  default_price numeric,
  is_active boolean default true,
  pricing_unit text default 'fixed' check (pricing_unit in ('fixed', 'hourly')),
  tax_rate_id uuid references business_tax_rates on delete set null,
  description text,
  is_internal boolean default false
);

create table service_capabilities (
  business_id uuid not null references businesses on delete cascade,
  team_member_id uuid references team_members on delete cascade,
  service_id uuid references services on delete cascade,
  primary key (team_member_id, service_id)
);

create table maintenance_plans (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  description text,
  price_cents integer not null,
  billing_interval text not null check (billing_interval in ('monthly', 'quarterly', 'yearly')),
  visit_interval_months integer not null,
  visit_summary text,
  discount_percent numeric not null default 0,
  discount_job_limit integer,
  term_months integer not null,
  is_active boolean not null default true
);

create table bundles (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  customer_facing_description text,
  items jsonb,
  is_active boolean not null default true,
  maintenance_plan_id uuid references maintenance_plans on delete set null,
  plan_discount_percent numeric not null default 0
);

-- Vehicles and stock

create table vehicles (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  make text,
  model text,
  year integer,
  license_plate text,
  vin text,
  color text,
  status text not null default 'active' check (status in ('active', 'in_shop', 'retired')),
  current_mileage numeric,
  notes text,
  assigned_team_member_id uuid references team_members on delete set null
);

create table vehicle_maintenance_logs (
  id uuid primary key default gen_random_uuid(),
  vehicle_id uuid not null references vehicles on delete cascade,
  description text not null,
  performed_at date not null,
  cost numeric,
  next_service_due_date date,
  next_service_due_mileage numeric
);

create table vehicle_insurance_policies (
  id uuid primary key default gen_random_uuid(),
  vehicle_id uuid not null references vehicles on delete cascade,
  provider text not null,
  policy_number text,
  coverage_starts_at date,
  coverage_ends_at date not null,
  premium_cents integer
);

create table vehicle_fuel_logs (
  id uuid primary key default gen_random_uuid(),
  vehicle_id uuid not null references vehicles on delete cascade,
  filled_at date not null,
  gallons numeric,
  cost_cents integer,
  odometer_reading numeric
);

create table vehicle_mileage_logs (
  id uuid primary key default gen_random_uuid(),
  vehicle_id uuid not null references vehicles on delete cascade,
  logged_at date not null,
  odometer_reading numeric not null
);

create table vehicle_files (
  id uuid primary key default gen_random_uuid(),
  vehicle_id uuid not null references vehicles on delete cascade,
  kind text not null default 'document',
  name text not null,
  storage_path text not null,
  caption text,
  created_at timestamptz not null default now()
);

create table warehouses (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  is_default boolean not null default false,
  vehicle_id uuid references vehicles on delete set null,
  parent_warehouse_id uuid references warehouses on delete set null
);

create unique index warehouses_default_key on warehouses (business_id) where is_default;

create table material_stock_locations (
  business_id uuid not null references businesses on delete cascade,
  warehouse_id uuid references warehouses on delete cascade,
  material_id uuid references materials on delete cascade,
  quantity_on_hand numeric not null,
  primary key (warehouse_id, material_id)
);

create table product_stock_locations (
  business_id uuid not null references businesses on delete cascade,
  warehouse_id uuid references warehouses on delete cascade,
  product_id uuid references products on delete cascade,
  quantity_on_hand numeric not null,
  primary key (warehouse_id, product_id)
);

create table purchase_orders (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  status text not null default 'draft' check (status in ('draft', 'ordered', 'received', 'cancelled')),
  supplier_id uuid references suppliers on delete set null,
  warehouse_id uuid references warehouses on delete set null,
  line_items jsonb,
  notes text,
  ordered_at timestamptz,
  received_at timestamptz,
  created_at timestamptz not null default now()
);

create table supplier_invoices (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  supplier_id uuid references suppliers on delete set null,
  number text not null,
  issued_on date not null,
  due_on date,
  subtotal numeric,
  tax numeric,
  total numeric,
  status text not null default 'awaiting_payment'
    check (status in ('awaiting_payment', 'disputed', 'paid', 'void')),
  purchase_order_id uuid references purchase_orders on delete set null,
  line_items jsonb,
  notes text
);

-- Jobs

create table trade_configs (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  workflow_stages jsonb
);

create table jobs (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  number integer,
  title text not null,
  description text,
  trade_config_id uuid references trade_configs on delete set null,
  workflow_stage_key text not null,
  scheduled_start timestamptz,
  scheduled_end timestamptz,
  is_arrival_window boolean,
  customer_id uuid references customers on delete set null,
  property_id uuid references properties on delete set null,
  assigned_team_member_ids uuid[] not null default '{}',
  customer_signature_name text,
  customer_signature_data text,
  customer_signed_at timestamptz,
  technician_signature_name text,
  technician_signature_data text,
  technician_signed_at timestamptz,
  source text,
  created_at timestamptz not null default now()
);

create table job_notes (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  job_id uuid not null references jobs on delete cascade,
  -- The note outlives its author's account.
  author_id uuid references auth.users on delete set null,
  author_name text not null,
  body text not null,
  created_at timestamptz not null default now()
);

create table checklist_templates (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  items jsonb not null default '[]'
);

create table job_checklists (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  items jsonb not null default '[]',
  job_id uuid not null references jobs on delete cascade,
  name text not null,
  created_at timestamptz not null default now()
);

create table safety_form_templates (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  fields jsonb not null default '[]'
);

create table job_safety_forms (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  fields jsonb not null default '[]',
  job_id uuid not null references jobs on delete cascade,
  name text not null,
  pdf_generated_at timestamptz,
  created_at timestamptz not null default now()
);

create table job_photos (
  id uuid primary key default gen_random_uuid(),
  job_id uuid not null references jobs on delete cascade,
  storage_path text not null,
  caption text,
  photo_stage text check (photo_stage in ('before', 'during', 'after', 'other')),
  created_at timestamptz not null default now()
);

create table job_attachments (
  id uuid primary key default gen_random_uuid(),
  job_id uuid not null references jobs on delete cascade,
  name text not null,
  storage_path text not null,
  content_type text,
  created_at timestamptz not null default now()
);

create table job_materials_used (
  id uuid primary key default gen_random_uuid(),
  job_id uuid not null references jobs on delete cascade,
  material_id uuid references materials on delete set null,
  quantity numeric not null,
  unit_cost_at_use numeric not null
);

create table job_products_used (
  id uuid primary key default gen_random_uuid(),
  job_id uuid not null references jobs on delete cascade,
  product_id uuid references products on delete set null,
  quantity numeric not null,
  unit_cost_at_use numeric not null,
  unit_price_at_use numeric not null
);

create table job_services_used (
  id uuid primary key default gen_random_uuid(),
  job_id uuid not null references jobs on delete cascade,
  service_id uuid references services on delete set null,
  quantity numeric not null,
  unit_price_at_use numeric not null
);

create table job_adhoc_items (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  job_id uuid not null references jobs on delete cascade,
  description text not null,
  quantity numeric not null,
  unit_price numeric not null
);

create table job_expenses (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  job_id uuid references jobs on delete set null,
  description text not null,
  amount numeric not null,
  incurred_by uuid,
  created_at timestamptz not null default now()
);

create table job_equipment_used (
  id uuid primary key default gen_random_uuid(),
  job_id uuid not null references jobs on delete cascade,
  -- Stays when the equipment is gone, and still leads an embed there.
  equipment_id uuid not null references customer_equipment not enforced,
  notes text,
  created_at timestamptz not null default now()
);

create table equipment_issue_reports (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  equipment_id uuid references customer_equipment on delete set null,
  job_id uuid references jobs on delete set null,
  description text,
  reporter_name text,
  created_at timestamptz not null default now()
);

create table subcontractors (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  company_name text,
  trade text,
  phone text,
  email text,
  notes text,
  insurance_expires_on date,
  day_rate numeric,
  hourly_rate numeric,
  is_active boolean not null default true
);

create table job_subcontractors (
  id uuid primary key default gen_random_uuid(),
  job_id uuid not null references jobs on delete cascade,
  subcontractor_id uuid references subcontractors on delete set null,
  agreed_cost numeric not null,
  notes text,
  created_at timestamptz not null default now()
);

create table time_entries (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  team_member_id uuid not null references team_members on delete cascade,
  entry_type text check (entry_type in ('work', 'break', 'travel')),
  job_id uuid references jobs on delete set null,
  clock_in timestamptz not null default now(),
  clock_out timestamptz,
  clock_in_latitude numeric,
  clock_in_longitude numeric,
  clock_out_latitude numeric,
  clock_out_longitude numeric,
  billed_job_service_used_id uuid references job_services_used on delete set null,
  source text
);

-- Money

create table estimates (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  customer_id uuid references customers on delete set null,
  job_id uuid references jobs on delete set null,
  status text not null default 'draft' check (status in ('draft', 'sent', 'approved', 'declined', 'expired')),
  line_items jsonb,
  discount numeric,
  tax_rate numeric,
  signed_by_name text,
  signed_at timestamptz,
  expires_at timestamptz,
  tax_treatment text check (tax_treatment in ('standard', 'reverse_charge', 'zero', 'exempt')),
  deposit_amount numeric,
  created_at timestamptz not null default now()
);

create table estimate_photos (
  id uuid primary key default gen_random_uuid(),
  estimate_id uuid not null references estimates on delete cascade,
  storage_path text not null,
  caption text,
  created_at timestamptz not null default now()
);

create table estimate_templates (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  line_items jsonb,
  discount numeric,
  tax_rate numeric
);

create table invoices (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  status text not null default 'draft'
    check (status in ('draft', 'sent', 'partial', 'paid', 'overdue', 'void')),
  line_items jsonb,
  discount numeric,
  tax_rate numeric,
  tax_treatment text check (tax_treatment in ('standard', 'reverse_charge', 'zero', 'exempt')),
  subtotal_cents integer,
  tax_cents integer,
  total_cents integer,
  customer_id uuid references customers on delete set null,
  job_id uuid references jobs on delete set null,
  number integer,
  due_at timestamptz,
  amount_paid numeric,
  created_at timestamptz not null default now()
);

create table invoice_payments (
  id uuid primary key default gen_random_uuid(),
  invoice_id uuid not null references invoices on delete cascade,
  kind text not null check (kind in ('payment', 'refund', 'credit', 'reversal')),
  amount numeric not null,
  method text
    check (method in ('cash', 'card', 'bank_transfer', 'direct_debit', 'cheque', 'online', 'other')),
  paid_at timestamptz not null,
  reference text,
  notes text,
  refund_of_payment_id uuid references invoice_payments on delete set null,
  stripe_payment_intent_id text,
  stripe_checkout_session_id text
);

create table job_payment_milestones (
  id uuid primary key default gen_random_uuid(),
  job_id uuid not null references jobs on delete cascade,
  name text not null,
  amount numeric not null,
  percent numeric,
  due_at date,
  invoice_id uuid references invoices on delete set null,
  sequence integer not null
);

create table business_expenses (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  description text not null,
  category text,
  amount numeric not null,
  tax_amount numeric,
  tax_reclaimable boolean not null default false,
  supplier text,
  reference text,
  incurred_by uuid,
  expense_date date not null
);

create table customer_maintenance_plans (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  customer_id uuid not null references customers on delete cascade,
  plan_id uuid references maintenance_plans on delete set null,
  plan_name text not null,
  price_cents integer not null,
  billing_interval text not null check (billing_interval in ('monthly', 'quarterly', 'yearly')),
  visit_interval_months integer not null,
  visit_summary text,
  discount_percent numeric not null default 0,
  term_months integer not null,
  status text not null default 'pending' check (status in ('pending', 'active', 'lapsed', 'cancelled')),
  started_on date not null,
  renews_on date not null,
  auto_renew boolean not null default false,
  next_visit_on date,
  next_invoice_on date,
  cancellation_reason text
);

create table maintenance_plan_events (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  agreement_id uuid not null references customer_maintenance_plans on delete cascade,
  type text not null
    check (type in ('visit_scheduled', 'invoice_raised', 'renewal_notice', 'renewed', 'lapsed')),
  due_on date not null,
  job_id uuid references jobs on delete set null,
  invoice_id uuid references invoices on delete set null,
  detail text,
  created_at timestamptz not null default now()
);

-- Messages

create table chat_channels (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  type text not null check (type in ('direct', 'group')),
  name text
);

create table chat_channel_members (
  channel_id uuid references chat_channels on delete cascade,
  team_member_id uuid references team_members on delete cascade,
  last_read_at timestamptz,
  primary key (channel_id, team_member_id)
);

create table chat_messages (
  id uuid primary key default gen_random_uuid(),
  channel_id uuid not null references chat_channels on delete cascade,
  sender_id uuid not null references team_members on delete cascade,
  body text not null default '',
  attachment_name text,
  attachment_storage_path text,
  created_at timestamptz not null default now()
);

create table notifications (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  user_id uuid not null references auth.users on delete cascade,
  type text not null,
  title text not null,
  body text,
  link text,
  read_at timestamptz,
  created_at timestamptz not null default now()
);

create table support_tickets (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  subject text not null,
  status text not null default 'open',
  business_last_read_at timestamptz,
  created_at timestamptz not null default now()
);

create table support_ticket_messages (
  id uuid primary key default gen_random_uuid(),
  ticket_id uuid not null references support_tickets on delete cascade,
  sender_type text not null,
  sender_name text not null,
  body text not null,
  created_at timestamptz not null default now()
);

create table email_messages (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  customer_id uuid references customers on delete set null,
  direction text not null check (direction in ('inbound', 'outbound')),
  from_address text not null,
  from_name text,
  to_address text,
  subject text,
  body text not null,
  received_at timestamptz not null,
  read_at timestamptz,
  starred_at timestamptz,
  deleted_at timestamptz,
  job_id uuid references jobs on delete set null
);

create table email_labels (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references businesses on delete cascade,
  name text not null,
  color text not null
);

create table email_message_labels (
  email_message_id uuid references email_messages on delete cascade,
  label_id uuid references email_labels on delete cascade,
  primary key (email_message_id, label_id)
);

-- Names sort as people read them: "anna" before "Bert", "Öztan" beside "Ola".

do $$
declare
  subject record;
begin
  for subject in
    select attrelid::regclass as name, string_agg(
      format('alter %I type text collate "und-x-icu"', attname), ', '
    ) as changes
    from pg_attribute join pg_class on pg_class.oid = attrelid
    where relnamespace = 'public'::regnamespace and relkind = 'r' and attnum > 0 and atttypid = 'text'::regtype
    group by attrelid
  loop
    execute format('alter table %s %s', subject.name, subject.changes);
  end loop;
end $$;

-- Who the caller is. These read past row-level security, so that the rules below can't turn in circles.

create schema access;

-- With rights: the businesses where the caller holds any one of them.
create function access.business_ids(rights text[] default null) returns uuid[]
language sql stable security definer
return (
  select coalesce(array_agg(member.business_id), '{}') from team_members member
  left join business_roles role on role.business_id = member.business_id
    and (role.id = member.role_id or (member.role_id is null and role.key = member.role))
  where member.user_id = auth.uid() and member.is_active
    and (rights is null or member.role = 'owner' or role.permissions && rights)
);

create function access.member_ids() returns uuid[] language sql stable security definer
return (
  select coalesce(array_agg(id), '{}') from team_members where user_id = auth.uid() and is_active
);

create function access.channel_ids() returns uuid[] language sql stable security definer
return (
  select coalesce(array_agg(channel_id), '{}') from chat_channel_members
  where team_member_id = any (access.member_ids())
);

-- Reading, and the indexes for it.

grant select on all tables in schema public to anon, authenticated;

do $$
declare
  subject record;
begin
  for subject in
    select oid::regclass as name, exists (
      select from pg_attribute where attrelid = pg_class.oid and attname = 'business_id'
    ) as owned, rights
    from pg_class
    -- What the business earns, spends and writes is for those whose work it is.
    left join (values
      ('invoices', '{invoices:read,invoices:write,reports:read}'),
      ('estimates', '{estimates:read,estimates:write,requests:read}'),
      ('business_expenses', '{reports:read}'),
      ('purchase_orders', '{purchaseOrders:read,purchaseOrders:create,purchaseOrders:edit}'),
      ('supplier_invoices', '{purchaseOrders:read}'),
      ('email_messages', '{customers:read}'),
      ('reviews', '{reviews:read}')
    ) as guarded (name, rights) on name = relname
    where relnamespace = 'public'::regnamespace and relkind = 'r'
  loop
    execute format('alter table %s enable row level security', subject.name);
    if subject.owned and subject.name not in (
      'chat_channels'::regclass, 'notifications'::regclass, 'commission_rules'::regclass
    ) then
      execute format(
        'create policy own_business on %s for select to authenticated
           using (business_id = any ((select access.business_ids(%L))::uuid[]))',
        subject.name, subject.rights
      );
    end if;
  end loop;

  -- A row without a business of its own is seen by whoever sees its parent.
  for subject in
    select * from (values
      ('properties', 'customer_id', 'customers'),
      ('equipment_service_log', 'equipment_id', 'customer_equipment'),
      ('route_optimizations', 'team_member_id', 'team_members'),
      ('vehicle_maintenance_logs', 'vehicle_id', 'vehicles'),
      ('vehicle_insurance_policies', 'vehicle_id', 'vehicles'),
      ('vehicle_fuel_logs', 'vehicle_id', 'vehicles'),
      ('vehicle_mileage_logs', 'vehicle_id', 'vehicles'),
      ('vehicle_files', 'vehicle_id', 'vehicles'),
      ('job_photos', 'job_id', 'jobs'),
      ('job_attachments', 'job_id', 'jobs'),
      ('job_materials_used', 'job_id', 'jobs'),
      ('job_products_used', 'job_id', 'jobs'),
      ('job_services_used', 'job_id', 'jobs'),
      ('job_equipment_used', 'job_id', 'jobs'),
      ('job_subcontractors', 'job_id', 'jobs'),
      ('job_payment_milestones', 'job_id', 'jobs'),
      ('estimate_photos', 'estimate_id', 'estimates'),
      ('invoice_payments', 'invoice_id', 'invoices'),
      ('support_ticket_messages', 'ticket_id', 'support_tickets'),
      ('email_message_labels', 'email_message_id', 'email_messages')
    ) as child (name, link, parent)
  loop
    execute format(
      'create policy with_parent on %1$I for select to authenticated
         using (exists (select from %3$I parent where parent.id = %1$I.%2$I))',
      subject.name, subject.link, subject.parent
    );
  end loop;

  for subject in
    select conrelid::regclass as name, attname as link
    from pg_constraint join pg_attribute on attrelid = conrelid and attnum = conkey[1]
    where contype = 'f' and connamespace = 'public'::regnamespace
  loop
    execute format('create index on %s (%I)', subject.name, subject.link);
  end loop;
end $$;

create index on jobs (business_id, scheduled_start);
create index on jobs (business_id, created_at);
create index on jobs using gin (assigned_team_member_ids);
create index on chat_messages (channel_id, created_at);
create index on time_entries (team_member_id, clock_in);

create policy own_business on businesses for select to authenticated
  using (id = any ((select access.business_ids())::uuid[]));
create policy own_channels on chat_channels for select to authenticated
  using (id = any ((select access.channel_ids())::uuid[]));
create policy own_channels on chat_channel_members for select to authenticated
  using (channel_id = any ((select access.channel_ids())::uuid[]));
create policy own_channels on chat_messages for select to authenticated
  using (channel_id = any ((select access.channel_ids())::uuid[]));
create policy own_pay on commission_rules for select to authenticated using (
  team_member_id = any ((select access.member_ids())::uuid[])
  or business_id = any ((select access.business_ids('{team:manage}'))::uuid[])
);
create policy own_notifications on notifications for select to authenticated using (user_id = auth.uid());

-- A colleague's private details are for the functions below alone.
revoke select on team_members from anon, authenticated;
grant select (
  id, business_id, user_id, role, role_id, full_name, is_active, mobile_tabs, email, avatar_url, joined_at,
  working_hours
) on team_members to anon, authenticated;

-- Writing.

grant update (
  mobile_tabs, full_name, phone, next_of_kin_name, next_of_kin_phone, address, share_location_enabled
) on team_members to authenticated;
create policy own_row on team_members for update to authenticated
  using (user_id = auth.uid() and is_active);

grant insert, delete on job_notes to authenticated;
create policy write_notes on job_notes for insert to authenticated with check (
  author_id = auth.uid()
  and business_id = any ((select access.business_ids('{jobs:write}'))::uuid[])
  and exists (select from jobs where jobs.id = job_id and jobs.business_id = job_notes.business_id)
);
create policy delete_notes on job_notes for delete to authenticated
  using (business_id = any ((select access.business_ids('{jobs:write}'))::uuid[]));

grant insert, delete on job_adhoc_items to authenticated;
create policy write_items on job_adhoc_items for insert to authenticated with check (
  business_id = any ((select access.business_ids('{jobs:write}'))::uuid[])
  and exists (select from jobs where jobs.id = job_id and jobs.business_id = job_adhoc_items.business_id)
);
create policy delete_items on job_adhoc_items for delete to authenticated
  using (business_id = any ((select access.business_ids('{jobs:write}'))::uuid[]));

grant update (items) on job_checklists to authenticated;
create policy answer on job_checklists for update to authenticated
  using (business_id = any ((select access.business_ids('{jobs:write}'))::uuid[]));

grant update (fields) on job_safety_forms to authenticated;
create policy answer on job_safety_forms for update to authenticated
  using (business_id = any ((select access.business_ids('{jobs:write}'))::uuid[]));

grant insert, update (clock_out, clock_out_latitude, clock_out_longitude) on time_entries to authenticated;
create policy clock_on on time_entries for insert to authenticated with check (
  exists (
    select from team_members member
    where member.id = team_member_id and member.business_id = time_entries.business_id
      and member.user_id = auth.uid() and member.is_active
  )
  and (job_id is null or exists (
    select from jobs where jobs.id = job_id and jobs.business_id = time_entries.business_id
  ))
);
create policy clock_off on time_entries for update to authenticated
  using (team_member_id = any ((select access.member_ids())::uuid[]));

grant delete on chat_channels to authenticated;
create policy delete_own on chat_channels for delete to authenticated
  using (id = any ((select access.channel_ids())::uuid[]));
grant update (last_read_at) on chat_channel_members to authenticated;
create policy mark_read on chat_channel_members for update to authenticated
  using (team_member_id = any ((select access.member_ids())::uuid[]));

grant update (read_at) on notifications to authenticated;
create policy mark_read on notifications for update to authenticated using (user_id = auth.uid());

grant update (business_last_read_at) on support_tickets to authenticated;
create policy mark_read on support_tickets for update to authenticated
  using (business_id = any ((select access.business_ids())::uuid[]));

-- Functions that the app calls.

create function team_member_detail(p_member_id uuid) returns table (
  id uuid, business_id uuid, user_id uuid, full_name text, email text, role text, role_id uuid,
  avatar_url text, is_active boolean, joined_at timestamptz, working_hours jsonb, phone text, address jsonb,
  next_of_kin_name text, next_of_kin_phone text, calendar_feed_token text
) language sql stable security definer
begin atomic
  select
    member.id, member.business_id, member.user_id, member.full_name, member.email, member.role,
    member.role_id, member.avatar_url, member.is_active, member.joined_at, member.working_hours, member.phone,
    case when seen.fully then member.address end,
    case when seen.fully then member.next_of_kin_name end,
    case when seen.fully then member.next_of_kin_phone end,
    case when member.user_id = auth.uid() then member.calendar_feed_token end
  from team_members member
  cross join lateral (
    select member.user_id = auth.uid() or member.business_id = any (access.business_ids('{team:manage}')) as fully
  ) seen
  where member.id = p_member_id and member.business_id = any (access.business_ids());
end;

create function my_team_member_detail(p_business_id uuid) returns table (
  id uuid, full_name text, email text, phone text, next_of_kin_name text, next_of_kin_phone text,
  address jsonb, share_location_enabled boolean, avatar_url text
) language sql stable security definer
begin atomic
  select
    member.id, member.full_name, member.email, member.phone, member.next_of_kin_name,
    member.next_of_kin_phone, member.address, member.share_location_enabled, member.avatar_url
  from team_members member
  where member.business_id = p_business_id and member.user_id = auth.uid() and member.is_active;
end;

-- Changes that open apps hear of once they are committed.

create function access.announce_change() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  changed record := coalesce(new, old);
  business uuid;
begin
  if tg_table_name = 'chat_messages' then
    select business_id into business from team_members where id = changed.sender_id;
  elsif tg_table_name = 'chat_channel_members' then
    select business_id into business from team_members where id = changed.team_member_id;
  else
    business := changed.business_id;
  end if;
  -- The sender is gone already when a whole business is deleted.
  if business is not null then
    perform pg_notify('changes', json_build_object('table', tg_table_name, 'businessId', business)::text);
  end if;
  return null;
end $$;

do $$
declare
  subject text;
begin
  foreach subject in array array[
    'chat_channels', 'chat_messages', 'notifications', 'jobs', 'job_notes', 'time_entries', 'estimates', 'invoices'
  ] loop
    execute format(
      'create trigger announce_change after insert or update or delete on %I
         for each row execute function access.announce_change()',
      subject
    );
  end loop;
end $$;

-- Not for a read mark, which is nobody else's business.
create trigger announce_change after insert or delete on chat_channel_members
  for each row execute function access.announce_change();
