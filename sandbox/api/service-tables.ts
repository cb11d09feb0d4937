/** What the service keeps for itself; the app never reads these tables. One statement each. */
export const serviceTables = [
  `create schema service`,

  // An announcement without a business is for every business.
  `create table service.announcements (
    id uuid primary key default gen_random_uuid(),
    business_id uuid references businesses on delete cascade,
    title text not null,
    body text not null,
    link text,
    published_at timestamptz not null default now()
  )`,

  `create table service.announcement_reads (
    announcement_id uuid not null references service.announcements on delete cascade,
    user_id uuid not null references auth.users on delete cascade,
    primary key (announcement_id, user_id)
  )`,

  `create table service.customer_messages (
    id uuid primary key default gen_random_uuid(),
    customer_id uuid not null references customers on delete cascade,
    sender text not null check (sender in ('business', 'customer')),
    sender_name text not null,
    channel text not null check (channel in ('portal', 'sms', 'email')),
    body text not null,
    created_at timestamptz not null default clock_timestamp()
  )`,

  `create table service.job_messages (
    id bigint generated always as identity primary key,
    job_id uuid not null references jobs on delete cascade,
    kind text not null check (kind in ('appointment', 'reminder', 'review')),
    email text not null,
    sent_at timestamptz not null default now()
  )`,

  // What a member has put aside to take from one location to another.
  `create table service.stock_holds (
    id uuid primary key default gen_random_uuid(),
    team_member_id uuid not null references team_members on delete cascade,
    from_id uuid not null references warehouses on delete cascade,
    to_id uuid not null references warehouses on delete cascade,
    item_type text not null check (item_type in ('material', 'product')),
    item_id uuid not null,
    quantity numeric not null check (quantity > 0),
    picked boolean not null default false,
    ends_at timestamptz not null default now() + interval '2 hours',
    unique (team_member_id, from_id, to_id, item_type, item_id)
  )`,

  // Where the things came from that a job has used: they go back there.
  `create table service.usage_places (
    usage_id uuid primary key,
    warehouse_id uuid not null references warehouses on delete cascade
  )`,

  `create table service.location_pings (
    team_member_id uuid references team_members on delete cascade,
    at timestamptz,
    job_id uuid references jobs on delete set null,
    latitude float not null,
    longitude float not null,
    primary key (team_member_id, at)
  )`,

  // A business without a row has no limit.
  `create table service.route_lookups (
    business_id uuid primary key references businesses on delete cascade,
    left_this_month integer not null
  )`,

  `create table service.converted_estimates (
    estimate_id uuid primary key references estimates on delete cascade,
    invoice_id uuid not null references invoices on delete cascade
  )`,

  // What became of the card stands as the reader's app left it.
  `create table service.reader_payments (
    id uuid primary key default gen_random_uuid(),
    business_id uuid not null references businesses on delete cascade,
    invoice_id uuid not null references invoices on delete cascade,
    amount_cents integer not null,
    return_to text not null,
    is_approved boolean,
    is_recorded boolean not null default false
  )`,

  `create table service.business_settings (
    business_id uuid primary key references businesses on delete cascade,
    accepted_payment_methods text[] not null default '{card,bank_transfer,cash}',
    iban text,
    job_late_start_alert_minutes integer,
    job_overdue_progress_alert_minutes integer,
    job_reminder_minutes_before integer default 60,
    digest_frequency text not null default 'off',
    digest_sections text[],
    purge_after timestamptz,
    auto_clock_enabled boolean not null default false,
    arrival_radius_meters integer,
    working_hours jsonb,
    review_link text,
    -- Without it the business has no text messages.
    texts_come_from text,
    text_replies_go_nowhere boolean not null default false
  )`,

  `create table service.location_consents (
    team_member_id uuid primary key references team_members on delete cascade,
    granted boolean not null,
    app_version text,
    answered_at timestamptz not null default now()
  )`,

  `create table service.dashboards (
    team_member_id uuid primary key references team_members on delete cascade,
    layout jsonb not null
  )`,

  // What somebody is paid is no colleague's business. Without a row it was never recorded.
  `create table service.pay_rates (
    team_member_id uuid primary key references team_members on delete cascade,
    pay_type text not null check (pay_type in ('unpaid', 'hourly', 'salary')),
    hourly_rate_cents integer,
    salary_cents integer,
    salary_period text check (salary_period in ('week', 'month', 'year'))
  )`,
];
