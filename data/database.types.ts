// Made by scripts/database-types.ts from sandbox/schema.sql; not to be edited.

export type Json = string | number | boolean | null | { [key: string]: Json | undefined } | Json[];

export type Database = {
  public: {
    Tables: {
      bundles: {
        Row: {
          business_id: string;
          customer_facing_description: string | null;
          id: string;
          is_active: boolean;
          items: Json | null;
          maintenance_plan_id: string | null;
          name: string;
          plan_discount_percent: number;
        };
        Insert: {
          business_id: string;
          customer_facing_description?: string | null;
          id?: string;
          is_active?: boolean;
          items?: Json | null;
          maintenance_plan_id?: string | null;
          name: string;
          plan_discount_percent?: number;
        };
        Update: {
          business_id?: string;
          customer_facing_description?: string | null;
          id?: string;
          is_active?: boolean;
          items?: Json | null;
          maintenance_plan_id?: string | null;
          name?: string;
          plan_discount_percent?: number;
        };
        Relationships: [{
          foreignKeyName: 'bundles_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'bundles_maintenance_plan_id_fkey';
          columns: ['maintenance_plan_id'];
          isOneToOne: false;
          referencedRelation: 'maintenance_plans';
          referencedColumns: ['id'];
        }];
      };
      business_expenses: {
        Row: {
          amount: number;
          business_id: string;
          category: string | null;
          description: string;
          expense_date: string;
          id: string;
          incurred_by: string | null;
          reference: string | null;
          supplier: string | null;
          tax_amount: number | null;
          tax_reclaimable: boolean;
        };
        Insert: {
          amount: number;
          business_id: string;
          category?: string | null;
          description: string;
          expense_date: string;
          id?: string;
          incurred_by?: string | null;
          reference?: string | null;
          supplier?: string | null;
          tax_amount?: number | null;
          tax_reclaimable?: boolean;
        };
        Update: {
          amount?: number;
          business_id?: string;
          category?: string | null;
          description?: string;
          expense_date?: string;
          id?: string;
          incurred_by?: string | null;
          reference?: string | null;
          supplier?: string | null;
          tax_amount?: number | null;
          tax_reclaimable?: boolean;
        };
        Relationships: [{
          foreignKeyName: 'business_expenses_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      business_preferences: {
        Row: {
          business_id: string;
          card_reader_enabled: boolean | null;
        };
        Insert: {
          business_id: string;
          card_reader_enabled?: boolean | null;
        };
        Update: {
          business_id?: string;
          card_reader_enabled?: boolean | null;
        };
        Relationships: [{
          foreignKeyName: 'business_preferences_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      business_roles: {
        Row: {
          business_id: string;
          id: string;
          is_office_role: boolean | null;
          key: string;
          name: string;
          permissions: string[] | null;
          widget_permissions: Json | null;
        };
        Insert: {
          business_id: string;
          id?: string;
          is_office_role?: boolean | null;
          key: string;
          name: string;
          permissions?: string[] | null;
          widget_permissions?: Json | null;
        };
        Update: {
          business_id?: string;
          id?: string;
          is_office_role?: boolean | null;
          key?: string;
          name?: string;
          permissions?: string[] | null;
          widget_permissions?: Json | null;
        };
        Relationships: [{
          foreignKeyName: 'business_roles_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      business_tax_rates: {
        Row: {
          archived: boolean;
          business_id: string;
          id: string;
          is_default: boolean;
          name: string;
          rate: number;
          sort_order: number;
        };
        Insert: {
          archived?: boolean;
          business_id: string;
          id?: string;
          is_default?: boolean;
          name: string;
          rate: number;
          sort_order?: number;
        };
        Update: {
          archived?: boolean;
          business_id?: string;
          id?: string;
          is_default?: boolean;
          name?: string;
          rate?: number;
          sort_order?: number;
        };
        Relationships: [{
          foreignKeyName: 'business_tax_rates_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      businesses: {
        Row: {
          background_color: string | null;
          currency: string | null;
          id: string;
          language: 'en' | 'bg' | 'cs' | 'da' | 'de' | 'el' | 'es' | 'et' | 'fi' | 'fr' | 'ga' | 'hr' | 'hu' | 'it' | 'lt' | 'lv' | 'mt' | 'nl' | 'pl' | 'pt' | 'ro' | 'sk' | 'sl' | 'sv' | null;
          name: string;
          primary_color: string | null;
          status: string;
          timezone: string | null;
          vat_registered: boolean | null;
        };
        Insert: {
          background_color?: string | null;
          currency?: string | null;
          id?: string;
          language?: 'en' | 'bg' | 'cs' | 'da' | 'de' | 'el' | 'es' | 'et' | 'fi' | 'fr' | 'ga' | 'hr' | 'hu' | 'it' | 'lt' | 'lv' | 'mt' | 'nl' | 'pl' | 'pt' | 'ro' | 'sk' | 'sl' | 'sv' | null;
          name?: string;
          primary_color?: string | null;
          status?: string;
          timezone?: string | null;
          vat_registered?: boolean | null;
        };
        Update: {
          background_color?: string | null;
          currency?: string | null;
          id?: string;
          language?: 'en' | 'bg' | 'cs' | 'da' | 'de' | 'el' | 'es' | 'et' | 'fi' | 'fr' | 'ga' | 'hr' | 'hu' | 'it' | 'lt' | 'lv' | 'mt' | 'nl' | 'pl' | 'pt' | 'ro' | 'sk' | 'sl' | 'sv' | null;
          name?: string;
          primary_color?: string | null;
          status?: string;
          timezone?: string | null;
          vat_registered?: boolean | null;
        };
        Relationships: [];
      };
      chat_channel_members: {
        Row: {
          channel_id: string;
          last_read_at: string | null;
          team_member_id: string;
        };
        Insert: {
          channel_id: string;
          last_read_at?: string | null;
          team_member_id: string;
        };
        Update: {
          channel_id?: string;
          last_read_at?: string | null;
          team_member_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'chat_channel_members_channel_id_fkey';
          columns: ['channel_id'];
          isOneToOne: false;
          referencedRelation: 'chat_channels';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'chat_channel_members_team_member_id_fkey';
          columns: ['team_member_id'];
          isOneToOne: false;
          referencedRelation: 'team_members';
          referencedColumns: ['id'];
        }];
      };
      chat_channels: {
        Row: {
          business_id: string;
          id: string;
          name: string | null;
          type: 'direct' | 'group';
        };
        Insert: {
          business_id: string;
          id?: string;
          name?: string | null;
          type: 'direct' | 'group';
        };
        Update: {
          business_id?: string;
          id?: string;
          name?: string | null;
          type?: 'direct' | 'group';
        };
        Relationships: [{
          foreignKeyName: 'chat_channels_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      chat_messages: {
        Row: {
          attachment_name: string | null;
          attachment_storage_path: string | null;
          body: string;
          channel_id: string;
          created_at: string;
          id: string;
          sender_id: string;
        };
        Insert: {
          attachment_name?: string | null;
          attachment_storage_path?: string | null;
          body?: string;
          channel_id: string;
          created_at?: string;
          id?: string;
          sender_id: string;
        };
        Update: {
          attachment_name?: string | null;
          attachment_storage_path?: string | null;
          body?: string;
          channel_id?: string;
          created_at?: string;
          id?: string;
          sender_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'chat_messages_channel_id_fkey';
          columns: ['channel_id'];
          isOneToOne: false;
          referencedRelation: 'chat_channels';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'chat_messages_sender_id_fkey';
          columns: ['sender_id'];
          isOneToOne: false;
          referencedRelation: 'team_members';
          referencedColumns: ['id'];
        }];
      };
      checklist_templates: {
        Row: {
          business_id: string;
          id: string;
          items: Json;
          name: string;
        };
        Insert: {
          business_id: string;
          id?: string;
          items?: Json;
          name: string;
        };
        Update: {
          business_id?: string;
          id?: string;
          items?: Json;
          name?: string;
        };
        Relationships: [{
          foreignKeyName: 'checklist_templates_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      commission_rules: {
        Row: {
          basis: 'collected' | 'invoiced' | 'job_profit';
          business_id: string;
          is_active: boolean;
          percent: number;
          team_member_id: string;
        };
        Insert: {
          basis: 'collected' | 'invoiced' | 'job_profit';
          business_id: string;
          is_active?: boolean;
          percent: number;
          team_member_id: string;
        };
        Update: {
          basis?: 'collected' | 'invoiced' | 'job_profit';
          business_id?: string;
          is_active?: boolean;
          percent?: number;
          team_member_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'commission_rules_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'commission_rules_team_member_id_fkey';
          columns: ['team_member_id'];
          isOneToOne: false;
          referencedRelation: 'team_members';
          referencedColumns: ['id'];
        }];
      };
      customer_equipment: {
        Row: {
          brand: string | null;
          business_id: string;
          created_at: string;
          customer_id: string | null;
          id: string;
          install_date: string | null;
          model: string | null;
          name: string;
          notes: string | null;
          property_id: string | null;
          serial_number: string | null;
          service_interval_months: number | null;
          warranty_expires_at: string | null;
        };
        Insert: {
          brand?: string | null;
          business_id: string;
          created_at?: string;
          customer_id?: string | null;
          id?: string;
          install_date?: string | null;
          model?: string | null;
          name: string;
          notes?: string | null;
          property_id?: string | null;
          serial_number?: string | null;
          service_interval_months?: number | null;
          warranty_expires_at?: string | null;
        };
        Update: {
          brand?: string | null;
          business_id?: string;
          created_at?: string;
          customer_id?: string | null;
          id?: string;
          install_date?: string | null;
          model?: string | null;
          name?: string;
          notes?: string | null;
          property_id?: string | null;
          serial_number?: string | null;
          service_interval_months?: number | null;
          warranty_expires_at?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'customer_equipment_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'customer_equipment_customer_id_fkey';
          columns: ['customer_id'];
          isOneToOne: false;
          referencedRelation: 'customers';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'customer_equipment_property_id_fkey';
          columns: ['property_id'];
          isOneToOne: false;
          referencedRelation: 'properties';
          referencedColumns: ['id'];
        }];
      };
      customer_maintenance_plans: {
        Row: {
          auto_renew: boolean;
          billing_interval: 'monthly' | 'quarterly' | 'yearly';
          business_id: string;
          cancellation_reason: string | null;
          customer_id: string;
          discount_percent: number;
          id: string;
          next_invoice_on: string | null;
          next_visit_on: string | null;
          plan_id: string | null;
          plan_name: string;
          price_cents: number;
          renews_on: string;
          started_on: string;
          status: 'pending' | 'active' | 'lapsed' | 'cancelled';
          term_months: number;
          visit_interval_months: number;
          visit_summary: string | null;
        };
        Insert: {
          auto_renew?: boolean;
          billing_interval: 'monthly' | 'quarterly' | 'yearly';
          business_id: string;
          cancellation_reason?: string | null;
          customer_id: string;
          discount_percent?: number;
          id?: string;
          next_invoice_on?: string | null;
          next_visit_on?: string | null;
          plan_id?: string | null;
          plan_name: string;
          price_cents: number;
          renews_on: string;
          started_on: string;
          status?: 'pending' | 'active' | 'lapsed' | 'cancelled';
          term_months: number;
          visit_interval_months: number;
          visit_summary?: string | null;
        };
        Update: {
          auto_renew?: boolean;
          billing_interval?: 'monthly' | 'quarterly' | 'yearly';
          business_id?: string;
          cancellation_reason?: string | null;
          customer_id?: string;
          discount_percent?: number;
          id?: string;
          next_invoice_on?: string | null;
          next_visit_on?: string | null;
          plan_id?: string | null;
          plan_name?: string;
          price_cents?: number;
          renews_on?: string;
          started_on?: string;
          status?: 'pending' | 'active' | 'lapsed' | 'cancelled';
          term_months?: number;
          visit_interval_months?: number;
          visit_summary?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'customer_maintenance_plans_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'customer_maintenance_plans_customer_id_fkey';
          columns: ['customer_id'];
          isOneToOne: false;
          referencedRelation: 'customers';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'customer_maintenance_plans_plan_id_fkey';
          columns: ['plan_id'];
          isOneToOne: false;
          referencedRelation: 'maintenance_plans';
          referencedColumns: ['id'];
        }];
      };
      customers: {
        Row: {
          business_id: string;
          created_at: string;
          deleted_at: string | null;
          email: string | null;
          full_name: string | null;
          id: string;
          notes: string | null;
          phone: string | null;
          referred_by_customer_id: string | null;
          tags: string[] | null;
        };
        Insert: {
          business_id: string;
          created_at?: string;
          deleted_at?: string | null;
          email?: string | null;
          full_name?: string | null;
          id?: string;
          notes?: string | null;
          phone?: string | null;
          referred_by_customer_id?: string | null;
          tags?: string[] | null;
        };
        Update: {
          business_id?: string;
          created_at?: string;
          deleted_at?: string | null;
          email?: string | null;
          full_name?: string | null;
          id?: string;
          notes?: string | null;
          phone?: string | null;
          referred_by_customer_id?: string | null;
          tags?: string[] | null;
        };
        Relationships: [{
          foreignKeyName: 'customers_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'customers_referred_by_customer_id_fkey';
          columns: ['referred_by_customer_id'];
          isOneToOne: false;
          referencedRelation: 'customers';
          referencedColumns: ['id'];
        }];
      };
      email_labels: {
        Row: {
          business_id: string;
          color: string;
          id: string;
          name: string;
        };
        Insert: {
          business_id: string;
          color: string;
          id?: string;
          name: string;
        };
        Update: {
          business_id?: string;
          color?: string;
          id?: string;
          name?: string;
        };
        Relationships: [{
          foreignKeyName: 'email_labels_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      email_message_labels: {
        Row: {
          email_message_id: string;
          label_id: string;
        };
        Insert: {
          email_message_id: string;
          label_id: string;
        };
        Update: {
          email_message_id?: string;
          label_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'email_message_labels_email_message_id_fkey';
          columns: ['email_message_id'];
          isOneToOne: false;
          referencedRelation: 'email_messages';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'email_message_labels_label_id_fkey';
          columns: ['label_id'];
          isOneToOne: false;
          referencedRelation: 'email_labels';
          referencedColumns: ['id'];
        }];
      };
      email_messages: {
        Row: {
          body: string;
          business_id: string;
          customer_id: string | null;
          deleted_at: string | null;
          direction: 'inbound' | 'outbound';
          from_address: string;
          from_name: string | null;
          id: string;
          job_id: string | null;
          read_at: string | null;
          received_at: string;
          starred_at: string | null;
          subject: string | null;
          to_address: string | null;
        };
        Insert: {
          body: string;
          business_id: string;
          customer_id?: string | null;
          deleted_at?: string | null;
          direction: 'inbound' | 'outbound';
          from_address: string;
          from_name?: string | null;
          id?: string;
          job_id?: string | null;
          read_at?: string | null;
          received_at: string;
          starred_at?: string | null;
          subject?: string | null;
          to_address?: string | null;
        };
        Update: {
          body?: string;
          business_id?: string;
          customer_id?: string | null;
          deleted_at?: string | null;
          direction?: 'inbound' | 'outbound';
          from_address?: string;
          from_name?: string | null;
          id?: string;
          job_id?: string | null;
          read_at?: string | null;
          received_at?: string;
          starred_at?: string | null;
          subject?: string | null;
          to_address?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'email_messages_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'email_messages_customer_id_fkey';
          columns: ['customer_id'];
          isOneToOne: false;
          referencedRelation: 'customers';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'email_messages_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      equipment_issue_reports: {
        Row: {
          business_id: string;
          created_at: string;
          description: string | null;
          equipment_id: string | null;
          id: string;
          job_id: string | null;
          reporter_name: string | null;
        };
        Insert: {
          business_id: string;
          created_at?: string;
          description?: string | null;
          equipment_id?: string | null;
          id?: string;
          job_id?: string | null;
          reporter_name?: string | null;
        };
        Update: {
          business_id?: string;
          created_at?: string;
          description?: string | null;
          equipment_id?: string | null;
          id?: string;
          job_id?: string | null;
          reporter_name?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'equipment_issue_reports_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'equipment_issue_reports_equipment_id_fkey';
          columns: ['equipment_id'];
          isOneToOne: false;
          referencedRelation: 'customer_equipment';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'equipment_issue_reports_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      equipment_service_log: {
        Row: {
          description: string;
          equipment_id: string;
          id: string;
          serviced_at: string;
        };
        Insert: {
          description: string;
          equipment_id: string;
          id?: string;
          serviced_at: string;
        };
        Update: {
          description?: string;
          equipment_id?: string;
          id?: string;
          serviced_at?: string;
        };
        Relationships: [{
          foreignKeyName: 'equipment_service_log_equipment_id_fkey';
          columns: ['equipment_id'];
          isOneToOne: false;
          referencedRelation: 'customer_equipment';
          referencedColumns: ['id'];
        }];
      };
      estimate_photos: {
        Row: {
          caption: string | null;
          created_at: string;
          estimate_id: string;
          id: string;
          storage_path: string;
        };
        Insert: {
          caption?: string | null;
          created_at?: string;
          estimate_id: string;
          id?: string;
          storage_path: string;
        };
        Update: {
          caption?: string | null;
          created_at?: string;
          estimate_id?: string;
          id?: string;
          storage_path?: string;
        };
        Relationships: [{
          foreignKeyName: 'estimate_photos_estimate_id_fkey';
          columns: ['estimate_id'];
          isOneToOne: false;
          referencedRelation: 'estimates';
          referencedColumns: ['id'];
        }];
      };
      estimate_templates: {
        Row: {
          business_id: string;
          discount: number | null;
          id: string;
          line_items: Json | null;
          name: string;
          tax_rate: number | null;
        };
        Insert: {
          business_id: string;
          discount?: number | null;
          id?: string;
          line_items?: Json | null;
          name: string;
          tax_rate?: number | null;
        };
        Update: {
          business_id?: string;
          discount?: number | null;
          id?: string;
          line_items?: Json | null;
          name?: string;
          tax_rate?: number | null;
        };
        Relationships: [{
          foreignKeyName: 'estimate_templates_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      estimates: {
        Row: {
          business_id: string;
          created_at: string;
          customer_id: string | null;
          deposit_amount: number | null;
          discount: number | null;
          expires_at: string | null;
          id: string;
          job_id: string | null;
          line_items: Json | null;
          signed_at: string | null;
          signed_by_name: string | null;
          status: 'draft' | 'sent' | 'approved' | 'declined' | 'expired';
          tax_rate: number | null;
          tax_treatment: 'standard' | 'reverse_charge' | 'zero' | 'exempt' | null;
        };
        Insert: {
          business_id: string;
          created_at?: string;
          customer_id?: string | null;
          deposit_amount?: number | null;
          discount?: number | null;
          expires_at?: string | null;
          id?: string;
          job_id?: string | null;
          line_items?: Json | null;
          signed_at?: string | null;
          signed_by_name?: string | null;
          status?: 'draft' | 'sent' | 'approved' | 'declined' | 'expired';
          tax_rate?: number | null;
          tax_treatment?: 'standard' | 'reverse_charge' | 'zero' | 'exempt' | null;
        };
        Update: {
          business_id?: string;
          created_at?: string;
          customer_id?: string | null;
          deposit_amount?: number | null;
          discount?: number | null;
          expires_at?: string | null;
          id?: string;
          job_id?: string | null;
          line_items?: Json | null;
          signed_at?: string | null;
          signed_by_name?: string | null;
          status?: 'draft' | 'sent' | 'approved' | 'declined' | 'expired';
          tax_rate?: number | null;
          tax_treatment?: 'standard' | 'reverse_charge' | 'zero' | 'exempt' | null;
        };
        Relationships: [{
          foreignKeyName: 'estimates_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'estimates_customer_id_fkey';
          columns: ['customer_id'];
          isOneToOne: false;
          referencedRelation: 'customers';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'estimates_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      invoice_payments: {
        Row: {
          amount: number;
          id: string;
          invoice_id: string;
          kind: 'payment' | 'refund' | 'credit' | 'reversal';
          method: 'cash' | 'card' | 'bank_transfer' | 'direct_debit' | 'cheque' | 'online' | 'other' | null;
          notes: string | null;
          paid_at: string;
          reference: string | null;
          refund_of_payment_id: string | null;
          stripe_checkout_session_id: string | null;
          stripe_payment_intent_id: string | null;
        };
        Insert: {
          amount: number;
          id?: string;
          invoice_id: string;
          kind: 'payment' | 'refund' | 'credit' | 'reversal';
          method?: 'cash' | 'card' | 'bank_transfer' | 'direct_debit' | 'cheque' | 'online' | 'other' | null;
          notes?: string | null;
          paid_at: string;
          reference?: string | null;
          refund_of_payment_id?: string | null;
          stripe_checkout_session_id?: string | null;
          stripe_payment_intent_id?: string | null;
        };
        Update: {
          amount?: number;
          id?: string;
          invoice_id?: string;
          kind?: 'payment' | 'refund' | 'credit' | 'reversal';
          method?: 'cash' | 'card' | 'bank_transfer' | 'direct_debit' | 'cheque' | 'online' | 'other' | null;
          notes?: string | null;
          paid_at?: string;
          reference?: string | null;
          refund_of_payment_id?: string | null;
          stripe_checkout_session_id?: string | null;
          stripe_payment_intent_id?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'invoice_payments_invoice_id_fkey';
          columns: ['invoice_id'];
          isOneToOne: false;
          referencedRelation: 'invoices';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'invoice_payments_refund_of_payment_id_fkey';
          columns: ['refund_of_payment_id'];
          isOneToOne: false;
          referencedRelation: 'invoice_payments';
          referencedColumns: ['id'];
        }];
      };
      invoices: {
        Row: {
          amount_paid: number | null;
          business_id: string;
          created_at: string;
          customer_id: string | null;
          discount: number | null;
          due_at: string | null;
          id: string;
          job_id: string | null;
          line_items: Json | null;
          number: number | null;
          status: 'draft' | 'sent' | 'partial' | 'paid' | 'overdue' | 'void';
          subtotal_cents: number | null;
          tax_cents: number | null;
          tax_rate: number | null;
          tax_treatment: 'standard' | 'reverse_charge' | 'zero' | 'exempt' | null;
          total_cents: number | null;
        };
        Insert: {
          amount_paid?: number | null;
          business_id: string;
          created_at?: string;
          customer_id?: string | null;
          discount?: number | null;
          due_at?: string | null;
          id?: string;
          job_id?: string | null;
          line_items?: Json | null;
          number?: number | null;
          status?: 'draft' | 'sent' | 'partial' | 'paid' | 'overdue' | 'void';
          subtotal_cents?: number | null;
          tax_cents?: number | null;
          tax_rate?: number | null;
          tax_treatment?: 'standard' | 'reverse_charge' | 'zero' | 'exempt' | null;
          total_cents?: number | null;
        };
        Update: {
          amount_paid?: number | null;
          business_id?: string;
          created_at?: string;
          customer_id?: string | null;
          discount?: number | null;
          due_at?: string | null;
          id?: string;
          job_id?: string | null;
          line_items?: Json | null;
          number?: number | null;
          status?: 'draft' | 'sent' | 'partial' | 'paid' | 'overdue' | 'void';
          subtotal_cents?: number | null;
          tax_cents?: number | null;
          tax_rate?: number | null;
          tax_treatment?: 'standard' | 'reverse_charge' | 'zero' | 'exempt' | null;
          total_cents?: number | null;
        };
        Relationships: [{
          foreignKeyName: 'invoices_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'invoices_customer_id_fkey';
          columns: ['customer_id'];
          isOneToOne: false;
          referencedRelation: 'customers';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'invoices_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      job_adhoc_items: {
        Row: {
          business_id: string;
          description: string;
          id: string;
          job_id: string;
          quantity: number;
          unit_price: number;
        };
        Insert: {
          business_id: string;
          description: string;
          id?: string;
          job_id: string;
          quantity: number;
          unit_price: number;
        };
        Update: {
          business_id?: string;
          description?: string;
          id?: string;
          job_id?: string;
          quantity?: number;
          unit_price?: number;
        };
        Relationships: [{
          foreignKeyName: 'job_adhoc_items_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_adhoc_items_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      job_attachments: {
        Row: {
          content_type: string | null;
          created_at: string;
          id: string;
          job_id: string;
          name: string;
          storage_path: string;
        };
        Insert: {
          content_type?: string | null;
          created_at?: string;
          id?: string;
          job_id: string;
          name: string;
          storage_path: string;
        };
        Update: {
          content_type?: string | null;
          created_at?: string;
          id?: string;
          job_id?: string;
          name?: string;
          storage_path?: string;
        };
        Relationships: [{
          foreignKeyName: 'job_attachments_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      job_checklists: {
        Row: {
          business_id: string;
          created_at: string;
          id: string;
          items: Json;
          job_id: string;
          name: string;
        };
        Insert: {
          business_id: string;
          created_at?: string;
          id?: string;
          items?: Json;
          job_id: string;
          name: string;
        };
        Update: {
          business_id?: string;
          created_at?: string;
          id?: string;
          items?: Json;
          job_id?: string;
          name?: string;
        };
        Relationships: [{
          foreignKeyName: 'job_checklists_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_checklists_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      job_equipment_used: {
        Row: {
          created_at: string;
          equipment_id: string;
          id: string;
          job_id: string;
          notes: string | null;
        };
        Insert: {
          created_at?: string;
          equipment_id: string;
          id?: string;
          job_id: string;
          notes?: string | null;
        };
        Update: {
          created_at?: string;
          equipment_id?: string;
          id?: string;
          job_id?: string;
          notes?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'job_equipment_used_equipment_id_fkey';
          columns: ['equipment_id'];
          isOneToOne: false;
          referencedRelation: 'customer_equipment';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_equipment_used_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      job_expenses: {
        Row: {
          amount: number;
          business_id: string;
          created_at: string;
          description: string;
          id: string;
          incurred_by: string | null;
          job_id: string | null;
        };
        Insert: {
          amount: number;
          business_id: string;
          created_at?: string;
          description: string;
          id?: string;
          incurred_by?: string | null;
          job_id?: string | null;
        };
        Update: {
          amount?: number;
          business_id?: string;
          created_at?: string;
          description?: string;
          id?: string;
          incurred_by?: string | null;
          job_id?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'job_expenses_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_expenses_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      job_materials_used: {
        Row: {
          id: string;
          job_id: string;
          material_id: string | null;
          quantity: number;
          unit_cost_at_use: number;
        };
        Insert: {
          id?: string;
          job_id: string;
          material_id?: string | null;
          quantity: number;
          unit_cost_at_use: number;
        };
        Update: {
          id?: string;
          job_id?: string;
          material_id?: string | null;
          quantity?: number;
          unit_cost_at_use?: number;
        };
        Relationships: [{
          foreignKeyName: 'job_materials_used_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_materials_used_material_id_fkey';
          columns: ['material_id'];
          isOneToOne: false;
          referencedRelation: 'materials';
          referencedColumns: ['id'];
        }];
      };
      job_notes: {
        Row: {
          author_id: string | null;
          author_name: string;
          body: string;
          business_id: string;
          created_at: string;
          id: string;
          job_id: string;
        };
        Insert: {
          author_id?: string | null;
          author_name: string;
          body: string;
          business_id: string;
          created_at?: string;
          id?: string;
          job_id: string;
        };
        Update: {
          author_id?: string | null;
          author_name?: string;
          body?: string;
          business_id?: string;
          created_at?: string;
          id?: string;
          job_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'job_notes_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_notes_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      job_payment_milestones: {
        Row: {
          amount: number;
          due_at: string | null;
          id: string;
          invoice_id: string | null;
          job_id: string;
          name: string;
          percent: number | null;
          sequence: number;
        };
        Insert: {
          amount: number;
          due_at?: string | null;
          id?: string;
          invoice_id?: string | null;
          job_id: string;
          name: string;
          percent?: number | null;
          sequence: number;
        };
        Update: {
          amount?: number;
          due_at?: string | null;
          id?: string;
          invoice_id?: string | null;
          job_id?: string;
          name?: string;
          percent?: number | null;
          sequence?: number;
        };
        Relationships: [{
          foreignKeyName: 'job_payment_milestones_invoice_id_fkey';
          columns: ['invoice_id'];
          isOneToOne: false;
          referencedRelation: 'invoices';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_payment_milestones_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      job_photos: {
        Row: {
          caption: string | null;
          created_at: string;
          id: string;
          job_id: string;
          photo_stage: 'before' | 'during' | 'after' | 'other' | null;
          storage_path: string;
        };
        Insert: {
          caption?: string | null;
          created_at?: string;
          id?: string;
          job_id: string;
          photo_stage?: 'before' | 'during' | 'after' | 'other' | null;
          storage_path: string;
        };
        Update: {
          caption?: string | null;
          created_at?: string;
          id?: string;
          job_id?: string;
          photo_stage?: 'before' | 'during' | 'after' | 'other' | null;
          storage_path?: string;
        };
        Relationships: [{
          foreignKeyName: 'job_photos_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      job_products_used: {
        Row: {
          id: string;
          job_id: string;
          product_id: string | null;
          quantity: number;
          unit_cost_at_use: number;
          unit_price_at_use: number;
        };
        Insert: {
          id?: string;
          job_id: string;
          product_id?: string | null;
          quantity: number;
          unit_cost_at_use: number;
          unit_price_at_use: number;
        };
        Update: {
          id?: string;
          job_id?: string;
          product_id?: string | null;
          quantity?: number;
          unit_cost_at_use?: number;
          unit_price_at_use?: number;
        };
        Relationships: [{
          foreignKeyName: 'job_products_used_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_products_used_product_id_fkey';
          columns: ['product_id'];
          isOneToOne: false;
          referencedRelation: 'products';
          referencedColumns: ['id'];
        }];
      };
      job_safety_forms: {
        Row: {
          business_id: string;
          created_at: string;
          fields: Json;
          id: string;
          job_id: string;
          name: string;
          pdf_generated_at: string | null;
        };
        Insert: {
          business_id: string;
          created_at?: string;
          fields?: Json;
          id?: string;
          job_id: string;
          name: string;
          pdf_generated_at?: string | null;
        };
        Update: {
          business_id?: string;
          created_at?: string;
          fields?: Json;
          id?: string;
          job_id?: string;
          name?: string;
          pdf_generated_at?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'job_safety_forms_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_safety_forms_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      job_services_used: {
        Row: {
          id: string;
          job_id: string;
          quantity: number;
          service_id: string | null;
          unit_price_at_use: number;
        };
        Insert: {
          id?: string;
          job_id: string;
          quantity: number;
          service_id?: string | null;
          unit_price_at_use: number;
        };
        Update: {
          id?: string;
          job_id?: string;
          quantity?: number;
          service_id?: string | null;
          unit_price_at_use?: number;
        };
        Relationships: [{
          foreignKeyName: 'job_services_used_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_services_used_service_id_fkey';
          columns: ['service_id'];
          isOneToOne: false;
          referencedRelation: 'services';
          referencedColumns: ['id'];
        }];
      };
      job_subcontractors: {
        Row: {
          agreed_cost: number;
          created_at: string;
          id: string;
          job_id: string;
          notes: string | null;
          subcontractor_id: string | null;
        };
        Insert: {
          agreed_cost: number;
          created_at?: string;
          id?: string;
          job_id: string;
          notes?: string | null;
          subcontractor_id?: string | null;
        };
        Update: {
          agreed_cost?: number;
          created_at?: string;
          id?: string;
          job_id?: string;
          notes?: string | null;
          subcontractor_id?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'job_subcontractors_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'job_subcontractors_subcontractor_id_fkey';
          columns: ['subcontractor_id'];
          isOneToOne: false;
          referencedRelation: 'subcontractors';
          referencedColumns: ['id'];
        }];
      };
      jobs: {
        Row: {
          assigned_team_member_ids: string[];
          business_id: string;
          created_at: string;
          customer_id: string | null;
          customer_signature_data: string | null;
          customer_signature_name: string | null;
          customer_signed_at: string | null;
          description: string | null;
          id: string;
          is_arrival_window: boolean | null;
          number: number | null;
          property_id: string | null;
          scheduled_end: string | null;
          scheduled_start: string | null;
          source: string | null;
          technician_signature_data: string | null;
          technician_signature_name: string | null;
          technician_signed_at: string | null;
          title: string;
          trade_config_id: string | null;
          workflow_stage_key: string;
        };
        Insert: {
          assigned_team_member_ids?: string[];
          business_id: string;
          created_at?: string;
          customer_id?: string | null;
          customer_signature_data?: string | null;
          customer_signature_name?: string | null;
          customer_signed_at?: string | null;
          description?: string | null;
          id?: string;
          is_arrival_window?: boolean | null;
          number?: number | null;
          property_id?: string | null;
          scheduled_end?: string | null;
          scheduled_start?: string | null;
          source?: string | null;
          technician_signature_data?: string | null;
          technician_signature_name?: string | null;
          technician_signed_at?: string | null;
          title: string;
          trade_config_id?: string | null;
          workflow_stage_key: string;
        };
        Update: {
          assigned_team_member_ids?: string[];
          business_id?: string;
          created_at?: string;
          customer_id?: string | null;
          customer_signature_data?: string | null;
          customer_signature_name?: string | null;
          customer_signed_at?: string | null;
          description?: string | null;
          id?: string;
          is_arrival_window?: boolean | null;
          number?: number | null;
          property_id?: string | null;
          scheduled_end?: string | null;
          scheduled_start?: string | null;
          source?: string | null;
          technician_signature_data?: string | null;
          technician_signature_name?: string | null;
          technician_signed_at?: string | null;
          title?: string;
          trade_config_id?: string | null;
          workflow_stage_key?: string;
        };
        Relationships: [{
          foreignKeyName: 'jobs_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'jobs_customer_id_fkey';
          columns: ['customer_id'];
          isOneToOne: false;
          referencedRelation: 'customers';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'jobs_property_id_fkey';
          columns: ['property_id'];
          isOneToOne: false;
          referencedRelation: 'properties';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'jobs_trade_config_id_fkey';
          columns: ['trade_config_id'];
          isOneToOne: false;
          referencedRelation: 'trade_configs';
          referencedColumns: ['id'];
        }];
      };
      maintenance_plan_events: {
        Row: {
          agreement_id: string;
          business_id: string;
          created_at: string;
          detail: string | null;
          due_on: string;
          id: string;
          invoice_id: string | null;
          job_id: string | null;
          type: 'visit_scheduled' | 'invoice_raised' | 'renewal_notice' | 'renewed' | 'lapsed';
        };
        Insert: {
          agreement_id: string;
          business_id: string;
          created_at?: string;
          detail?: string | null;
          due_on: string;
          id?: string;
          invoice_id?: string | null;
          job_id?: string | null;
          type: 'visit_scheduled' | 'invoice_raised' | 'renewal_notice' | 'renewed' | 'lapsed';
        };
        Update: {
          agreement_id?: string;
          business_id?: string;
          created_at?: string;
          detail?: string | null;
          due_on?: string;
          id?: string;
          invoice_id?: string | null;
          job_id?: string | null;
          type?: 'visit_scheduled' | 'invoice_raised' | 'renewal_notice' | 'renewed' | 'lapsed';
        };
        Relationships: [{
          foreignKeyName: 'maintenance_plan_events_agreement_id_fkey';
          columns: ['agreement_id'];
          isOneToOne: false;
          referencedRelation: 'customer_maintenance_plans';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'maintenance_plan_events_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'maintenance_plan_events_invoice_id_fkey';
          columns: ['invoice_id'];
          isOneToOne: false;
          referencedRelation: 'invoices';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'maintenance_plan_events_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }];
      };
      maintenance_plans: {
        Row: {
          billing_interval: 'monthly' | 'quarterly' | 'yearly';
          business_id: string;
          description: string | null;
          discount_job_limit: number | null;
          discount_percent: number;
          id: string;
          is_active: boolean;
          name: string;
          price_cents: number;
          term_months: number;
          visit_interval_months: number;
          visit_summary: string | null;
        };
        Insert: {
          billing_interval: 'monthly' | 'quarterly' | 'yearly';
          business_id: string;
          description?: string | null;
          discount_job_limit?: number | null;
          discount_percent?: number;
          id?: string;
          is_active?: boolean;
          name: string;
          price_cents: number;
          term_months: number;
          visit_interval_months: number;
          visit_summary?: string | null;
        };
        Update: {
          billing_interval?: 'monthly' | 'quarterly' | 'yearly';
          business_id?: string;
          description?: string | null;
          discount_job_limit?: number | null;
          discount_percent?: number;
          id?: string;
          is_active?: boolean;
          name?: string;
          price_cents?: number;
          term_months?: number;
          visit_interval_months?: number;
          visit_summary?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'maintenance_plans_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      material_stock_locations: {
        Row: {
          business_id: string;
          material_id: string;
          quantity_on_hand: number;
          warehouse_id: string;
        };
        Insert: {
          business_id: string;
          material_id: string;
          quantity_on_hand: number;
          warehouse_id: string;
        };
        Update: {
          business_id?: string;
          material_id?: string;
          quantity_on_hand?: number;
          warehouse_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'material_stock_locations_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'material_stock_locations_material_id_fkey';
          columns: ['material_id'];
          isOneToOne: false;
          referencedRelation: 'materials';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'material_stock_locations_warehouse_id_fkey';
          columns: ['warehouse_id'];
          isOneToOne: false;
          referencedRelation: 'warehouses';
          referencedColumns: ['id'];
        }];
      };
      materials: {
        Row: {
          barcode: string | null;
          business_id: string;
          id: string;
          is_active: boolean | null;
          markup_type: 'percent' | 'flat' | null;
          markup_value: number | null;
          name: string;
          quantity_on_hand: number | null;
          reorder_point: number | null;
          retail_price: number | null;
          sku: string | null;
          supplier_id: string | null;
          tax_rate_id: string | null;
          unit: string | null;
          unit_cost: number | null;
        };
        Insert: {
          barcode?: string | null;
          business_id: string;
          id?: string;
          is_active?: boolean | null;
          markup_type?: 'percent' | 'flat' | null;
          markup_value?: number | null;
          name: string;
          quantity_on_hand?: number | null;
          reorder_point?: number | null;
          retail_price?: number | null;
          sku?: string | null;
          supplier_id?: string | null;
          tax_rate_id?: string | null;
          unit?: string | null;
          unit_cost?: number | null;
        };
        Update: {
          barcode?: string | null;
          business_id?: string;
          id?: string;
          is_active?: boolean | null;
          markup_type?: 'percent' | 'flat' | null;
          markup_value?: number | null;
          name?: string;
          quantity_on_hand?: number | null;
          reorder_point?: number | null;
          retail_price?: number | null;
          sku?: string | null;
          supplier_id?: string | null;
          tax_rate_id?: string | null;
          unit?: string | null;
          unit_cost?: number | null;
        };
        Relationships: [{
          foreignKeyName: 'materials_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'materials_supplier_id_fkey';
          columns: ['supplier_id'];
          isOneToOne: false;
          referencedRelation: 'suppliers';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'materials_tax_rate_id_fkey';
          columns: ['tax_rate_id'];
          isOneToOne: false;
          referencedRelation: 'business_tax_rates';
          referencedColumns: ['id'];
        }];
      };
      notifications: {
        Row: {
          body: string | null;
          business_id: string;
          created_at: string;
          id: string;
          link: string | null;
          read_at: string | null;
          title: string;
          type: string;
          user_id: string;
        };
        Insert: {
          body?: string | null;
          business_id: string;
          created_at?: string;
          id?: string;
          link?: string | null;
          read_at?: string | null;
          title: string;
          type: string;
          user_id: string;
        };
        Update: {
          body?: string | null;
          business_id?: string;
          created_at?: string;
          id?: string;
          link?: string | null;
          read_at?: string | null;
          title?: string;
          type?: string;
          user_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'notifications_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      product_stock_locations: {
        Row: {
          business_id: string;
          product_id: string;
          quantity_on_hand: number;
          warehouse_id: string;
        };
        Insert: {
          business_id: string;
          product_id: string;
          quantity_on_hand: number;
          warehouse_id: string;
        };
        Update: {
          business_id?: string;
          product_id?: string;
          quantity_on_hand?: number;
          warehouse_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'product_stock_locations_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'product_stock_locations_product_id_fkey';
          columns: ['product_id'];
          isOneToOne: false;
          referencedRelation: 'products';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'product_stock_locations_warehouse_id_fkey';
          columns: ['warehouse_id'];
          isOneToOne: false;
          referencedRelation: 'warehouses';
          referencedColumns: ['id'];
        }];
      };
      products: {
        Row: {
          barcode: string | null;
          business_id: string;
          cost_price: number | null;
          description: string | null;
          id: string;
          is_active: boolean | null;
          markup_type: 'percent' | 'flat' | null;
          markup_value: number | null;
          name: string;
          quantity_on_hand: number | null;
          reorder_point: number | null;
          sku: string | null;
          supplier_id: string | null;
          tax_rate_id: string | null;
          unit_price: number | null;
        };
        Insert: {
          barcode?: string | null;
          business_id: string;
          cost_price?: number | null;
          description?: string | null;
          id?: string;
          is_active?: boolean | null;
          markup_type?: 'percent' | 'flat' | null;
          markup_value?: number | null;
          name: string;
          quantity_on_hand?: number | null;
          reorder_point?: number | null;
          sku?: string | null;
          supplier_id?: string | null;
          tax_rate_id?: string | null;
          unit_price?: number | null;
        };
        Update: {
          barcode?: string | null;
          business_id?: string;
          cost_price?: number | null;
          description?: string | null;
          id?: string;
          is_active?: boolean | null;
          markup_type?: 'percent' | 'flat' | null;
          markup_value?: number | null;
          name?: string;
          quantity_on_hand?: number | null;
          reorder_point?: number | null;
          sku?: string | null;
          supplier_id?: string | null;
          tax_rate_id?: string | null;
          unit_price?: number | null;
        };
        Relationships: [{
          foreignKeyName: 'products_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'products_supplier_id_fkey';
          columns: ['supplier_id'];
          isOneToOne: false;
          referencedRelation: 'suppliers';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'products_tax_rate_id_fkey';
          columns: ['tax_rate_id'];
          isOneToOne: false;
          referencedRelation: 'business_tax_rates';
          referencedColumns: ['id'];
        }];
      };
      properties: {
        Row: {
          address: Json | null;
          customer_id: string;
          id: string;
          is_primary: boolean;
          label: string | null;
          notes: string | null;
        };
        Insert: {
          address?: Json | null;
          customer_id: string;
          id?: string;
          is_primary?: boolean;
          label?: string | null;
          notes?: string | null;
        };
        Update: {
          address?: Json | null;
          customer_id?: string;
          id?: string;
          is_primary?: boolean;
          label?: string | null;
          notes?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'properties_customer_id_fkey';
          columns: ['customer_id'];
          isOneToOne: false;
          referencedRelation: 'customers';
          referencedColumns: ['id'];
        }];
      };
      purchase_orders: {
        Row: {
          business_id: string;
          created_at: string;
          id: string;
          line_items: Json | null;
          notes: string | null;
          ordered_at: string | null;
          received_at: string | null;
          status: 'draft' | 'ordered' | 'received' | 'cancelled';
          supplier_id: string | null;
          warehouse_id: string | null;
        };
        Insert: {
          business_id: string;
          created_at?: string;
          id?: string;
          line_items?: Json | null;
          notes?: string | null;
          ordered_at?: string | null;
          received_at?: string | null;
          status?: 'draft' | 'ordered' | 'received' | 'cancelled';
          supplier_id?: string | null;
          warehouse_id?: string | null;
        };
        Update: {
          business_id?: string;
          created_at?: string;
          id?: string;
          line_items?: Json | null;
          notes?: string | null;
          ordered_at?: string | null;
          received_at?: string | null;
          status?: 'draft' | 'ordered' | 'received' | 'cancelled';
          supplier_id?: string | null;
          warehouse_id?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'purchase_orders_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'purchase_orders_supplier_id_fkey';
          columns: ['supplier_id'];
          isOneToOne: false;
          referencedRelation: 'suppliers';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'purchase_orders_warehouse_id_fkey';
          columns: ['warehouse_id'];
          isOneToOne: false;
          referencedRelation: 'warehouses';
          referencedColumns: ['id'];
        }];
      };
      reviews: {
        Row: {
          business_id: string;
          comment: string | null;
          created_at: string;
          customer_id: string;
          id: string;
          rating: number;
        };
        Insert: {
          business_id: string;
          comment?: string | null;
          created_at?: string;
          customer_id: string;
          id?: string;
          rating: number;
        };
        Update: {
          business_id?: string;
          comment?: string | null;
          created_at?: string;
          customer_id?: string;
          id?: string;
          rating?: number;
        };
        Relationships: [{
          foreignKeyName: 'reviews_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'reviews_customer_id_fkey';
          columns: ['customer_id'];
          isOneToOne: false;
          referencedRelation: 'customers';
          referencedColumns: ['id'];
        }];
      };
      route_optimizations: {
        Row: {
          computed_at: string | null;
          job_order: string[] | null;
          route_date: string;
          team_member_id: string;
          unrouted_job_ids: string[] | null;
        };
        Insert: {
          computed_at?: string | null;
          job_order?: string[] | null;
          route_date: string;
          team_member_id: string;
          unrouted_job_ids?: string[] | null;
        };
        Update: {
          computed_at?: string | null;
          job_order?: string[] | null;
          route_date?: string;
          team_member_id?: string;
          unrouted_job_ids?: string[] | null;
        };
        Relationships: [{
          foreignKeyName: 'route_optimizations_team_member_id_fkey';
          columns: ['team_member_id'];
          isOneToOne: false;
          referencedRelation: 'team_members';
          referencedColumns: ['id'];
        }];
      };
      safety_form_templates: {
        Row: {
          business_id: string;
          fields: Json;
          id: string;
          name: string;
        };
        Insert: {
          business_id: string;
          fields?: Json;
          id?: string;
          name: string;
        };
        Update: {
          business_id?: string;
          fields?: Json;
          id?: string;
          name?: string;
        };
        Relationships: [{
          foreignKeyName: 'safety_form_templates_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      service_capabilities: {
        Row: {
          business_id: string;
          service_id: string;
          team_member_id: string;
        };
        Insert: {
          business_id: string;
          service_id: string;
          team_member_id: string;
        };
        Update: {
          business_id?: string;
          service_id?: string;
          team_member_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'service_capabilities_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'service_capabilities_service_id_fkey';
          columns: ['service_id'];
          isOneToOne: false;
          referencedRelation: 'services';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'service_capabilities_team_member_id_fkey';
          columns: ['team_member_id'];
          isOneToOne: false;
          referencedRelation: 'team_members';
          referencedColumns: ['id'];
        }];
      };
      services: {
        Row: {
          business_id: string;
          category: string | null;
          default_price: number | null;
          description: string | null;
          id: string;
          is_active: boolean | null;
          is_internal: boolean | null;
          name: string;
          pricing_unit: 'fixed' | 'hourly' | null;
          tax_rate_id: string | null;
        };
        Insert: {
          business_id: string;
          category?: string | null;
          default_price?: number | null;
          description?: string | null;
          id?: string;
          is_active?: boolean | null;
          is_internal?: boolean | null;
          name: string;
          pricing_unit?: 'fixed' | 'hourly' | null;
          tax_rate_id?: string | null;
        };
        Update: {
          business_id?: string;
          category?: string | null;
          default_price?: number | null;
          description?: string | null;
          id?: string;
          is_active?: boolean | null;
          is_internal?: boolean | null;
          name?: string;
          pricing_unit?: 'fixed' | 'hourly' | null;
          tax_rate_id?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'services_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'services_tax_rate_id_fkey';
          columns: ['tax_rate_id'];
          isOneToOne: false;
          referencedRelation: 'business_tax_rates';
          referencedColumns: ['id'];
        }];
      };
      subcontractors: {
        Row: {
          business_id: string;
          company_name: string | null;
          day_rate: number | null;
          email: string | null;
          hourly_rate: number | null;
          id: string;
          insurance_expires_on: string | null;
          is_active: boolean;
          name: string;
          notes: string | null;
          phone: string | null;
          trade: string | null;
        };
        Insert: {
          business_id: string;
          company_name?: string | null;
          day_rate?: number | null;
          email?: string | null;
          hourly_rate?: number | null;
          id?: string;
          insurance_expires_on?: string | null;
          is_active?: boolean;
          name: string;
          notes?: string | null;
          phone?: string | null;
          trade?: string | null;
        };
        Update: {
          business_id?: string;
          company_name?: string | null;
          day_rate?: number | null;
          email?: string | null;
          hourly_rate?: number | null;
          id?: string;
          insurance_expires_on?: string | null;
          is_active?: boolean;
          name?: string;
          notes?: string | null;
          phone?: string | null;
          trade?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'subcontractors_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      supplier_invoices: {
        Row: {
          business_id: string;
          due_on: string | null;
          id: string;
          issued_on: string;
          line_items: Json | null;
          notes: string | null;
          number: string;
          purchase_order_id: string | null;
          status: 'awaiting_payment' | 'disputed' | 'paid' | 'void';
          subtotal: number | null;
          supplier_id: string | null;
          tax: number | null;
          total: number | null;
        };
        Insert: {
          business_id: string;
          due_on?: string | null;
          id?: string;
          issued_on: string;
          line_items?: Json | null;
          notes?: string | null;
          number: string;
          purchase_order_id?: string | null;
          status?: 'awaiting_payment' | 'disputed' | 'paid' | 'void';
          subtotal?: number | null;
          supplier_id?: string | null;
          tax?: number | null;
          total?: number | null;
        };
        Update: {
          business_id?: string;
          due_on?: string | null;
          id?: string;
          issued_on?: string;
          line_items?: Json | null;
          notes?: string | null;
          number?: string;
          purchase_order_id?: string | null;
          status?: 'awaiting_payment' | 'disputed' | 'paid' | 'void';
          subtotal?: number | null;
          supplier_id?: string | null;
          tax?: number | null;
          total?: number | null;
        };
        Relationships: [{
          foreignKeyName: 'supplier_invoices_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'supplier_invoices_purchase_order_id_fkey';
          columns: ['purchase_order_id'];
          isOneToOne: false;
          referencedRelation: 'purchase_orders';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'supplier_invoices_supplier_id_fkey';
          columns: ['supplier_id'];
          isOneToOne: false;
          referencedRelation: 'suppliers';
          referencedColumns: ['id'];
        }];
      };
      suppliers: {
        Row: {
          business_id: string;
          contact_name: string | null;
          email: string | null;
          id: string;
          is_active: boolean | null;
          name: string;
          notes: string | null;
          order_email: string | null;
          phone: string | null;
        };
        Insert: {
          business_id: string;
          contact_name?: string | null;
          email?: string | null;
          id?: string;
          is_active?: boolean | null;
          name: string;
          notes?: string | null;
          order_email?: string | null;
          phone?: string | null;
        };
        Update: {
          business_id?: string;
          contact_name?: string | null;
          email?: string | null;
          id?: string;
          is_active?: boolean | null;
          name?: string;
          notes?: string | null;
          order_email?: string | null;
          phone?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'suppliers_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      support_ticket_messages: {
        Row: {
          body: string;
          created_at: string;
          id: string;
          sender_name: string;
          sender_type: string;
          ticket_id: string;
        };
        Insert: {
          body: string;
          created_at?: string;
          id?: string;
          sender_name: string;
          sender_type: string;
          ticket_id: string;
        };
        Update: {
          body?: string;
          created_at?: string;
          id?: string;
          sender_name?: string;
          sender_type?: string;
          ticket_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'support_ticket_messages_ticket_id_fkey';
          columns: ['ticket_id'];
          isOneToOne: false;
          referencedRelation: 'support_tickets';
          referencedColumns: ['id'];
        }];
      };
      support_tickets: {
        Row: {
          business_id: string;
          business_last_read_at: string | null;
          created_at: string;
          id: string;
          status: string;
          subject: string;
        };
        Insert: {
          business_id: string;
          business_last_read_at?: string | null;
          created_at?: string;
          id?: string;
          status?: string;
          subject: string;
        };
        Update: {
          business_id?: string;
          business_last_read_at?: string | null;
          created_at?: string;
          id?: string;
          status?: string;
          subject?: string;
        };
        Relationships: [{
          foreignKeyName: 'support_tickets_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      team_members: {
        Row: {
          address: Json | null;
          avatar_url: string | null;
          business_id: string;
          calendar_feed_token: string;
          email: string | null;
          full_name: string;
          id: string;
          is_active: boolean;
          joined_at: string | null;
          mobile_tabs: Json | null;
          next_of_kin_name: string | null;
          next_of_kin_phone: string | null;
          phone: string | null;
          role: string | null;
          role_id: string | null;
          share_location_enabled: boolean;
          user_id: string | null;
          working_hours: Json | null;
        };
        Insert: {
          address?: Json | null;
          avatar_url?: string | null;
          business_id: string;
          calendar_feed_token?: string;
          email?: string | null;
          full_name: string;
          id?: string;
          is_active?: boolean;
          joined_at?: string | null;
          mobile_tabs?: Json | null;
          next_of_kin_name?: string | null;
          next_of_kin_phone?: string | null;
          phone?: string | null;
          role?: string | null;
          role_id?: string | null;
          share_location_enabled?: boolean;
          user_id?: string | null;
          working_hours?: Json | null;
        };
        Update: {
          address?: Json | null;
          avatar_url?: string | null;
          business_id?: string;
          calendar_feed_token?: string;
          email?: string | null;
          full_name?: string;
          id?: string;
          is_active?: boolean;
          joined_at?: string | null;
          mobile_tabs?: Json | null;
          next_of_kin_name?: string | null;
          next_of_kin_phone?: string | null;
          phone?: string | null;
          role?: string | null;
          role_id?: string | null;
          share_location_enabled?: boolean;
          user_id?: string | null;
          working_hours?: Json | null;
        };
        Relationships: [{
          foreignKeyName: 'team_members_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'team_members_role_id_fkey';
          columns: ['role_id'];
          isOneToOne: false;
          referencedRelation: 'business_roles';
          referencedColumns: ['id'];
        }];
      };
      time_entries: {
        Row: {
          billed_job_service_used_id: string | null;
          business_id: string;
          clock_in: string;
          clock_in_latitude: number | null;
          clock_in_longitude: number | null;
          clock_out: string | null;
          clock_out_latitude: number | null;
          clock_out_longitude: number | null;
          entry_type: 'work' | 'break' | 'travel' | null;
          id: string;
          job_id: string | null;
          source: string | null;
          team_member_id: string;
        };
        Insert: {
          billed_job_service_used_id?: string | null;
          business_id: string;
          clock_in?: string;
          clock_in_latitude?: number | null;
          clock_in_longitude?: number | null;
          clock_out?: string | null;
          clock_out_latitude?: number | null;
          clock_out_longitude?: number | null;
          entry_type?: 'work' | 'break' | 'travel' | null;
          id?: string;
          job_id?: string | null;
          source?: string | null;
          team_member_id: string;
        };
        Update: {
          billed_job_service_used_id?: string | null;
          business_id?: string;
          clock_in?: string;
          clock_in_latitude?: number | null;
          clock_in_longitude?: number | null;
          clock_out?: string | null;
          clock_out_latitude?: number | null;
          clock_out_longitude?: number | null;
          entry_type?: 'work' | 'break' | 'travel' | null;
          id?: string;
          job_id?: string | null;
          source?: string | null;
          team_member_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'time_entries_billed_job_service_used_id_fkey';
          columns: ['billed_job_service_used_id'];
          isOneToOne: false;
          referencedRelation: 'job_services_used';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'time_entries_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'time_entries_job_id_fkey';
          columns: ['job_id'];
          isOneToOne: false;
          referencedRelation: 'jobs';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'time_entries_team_member_id_fkey';
          columns: ['team_member_id'];
          isOneToOne: false;
          referencedRelation: 'team_members';
          referencedColumns: ['id'];
        }];
      };
      time_off_requests: {
        Row: {
          business_id: string;
          decision_note: string | null;
          end_date: string;
          end_time: string | null;
          id: string;
          reason: string | null;
          start_date: string;
          start_time: string | null;
          status: 'pending' | 'approved' | 'declined';
          team_member_id: string;
        };
        Insert: {
          business_id: string;
          decision_note?: string | null;
          end_date: string;
          end_time?: string | null;
          id?: string;
          reason?: string | null;
          start_date: string;
          start_time?: string | null;
          status?: 'pending' | 'approved' | 'declined';
          team_member_id: string;
        };
        Update: {
          business_id?: string;
          decision_note?: string | null;
          end_date?: string;
          end_time?: string | null;
          id?: string;
          reason?: string | null;
          start_date?: string;
          start_time?: string | null;
          status?: 'pending' | 'approved' | 'declined';
          team_member_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'time_off_requests_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'time_off_requests_team_member_id_fkey';
          columns: ['team_member_id'];
          isOneToOne: false;
          referencedRelation: 'team_members';
          referencedColumns: ['id'];
        }];
      };
      trade_configs: {
        Row: {
          business_id: string;
          id: string;
          workflow_stages: Json | null;
        };
        Insert: {
          business_id: string;
          id?: string;
          workflow_stages?: Json | null;
        };
        Update: {
          business_id?: string;
          id?: string;
          workflow_stages?: Json | null;
        };
        Relationships: [{
          foreignKeyName: 'trade_configs_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      vehicle_files: {
        Row: {
          caption: string | null;
          created_at: string;
          id: string;
          kind: string;
          name: string;
          storage_path: string;
          vehicle_id: string;
        };
        Insert: {
          caption?: string | null;
          created_at?: string;
          id?: string;
          kind?: string;
          name: string;
          storage_path: string;
          vehicle_id: string;
        };
        Update: {
          caption?: string | null;
          created_at?: string;
          id?: string;
          kind?: string;
          name?: string;
          storage_path?: string;
          vehicle_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'vehicle_files_vehicle_id_fkey';
          columns: ['vehicle_id'];
          isOneToOne: false;
          referencedRelation: 'vehicles';
          referencedColumns: ['id'];
        }];
      };
      vehicle_fuel_logs: {
        Row: {
          cost_cents: number | null;
          filled_at: string;
          gallons: number | null;
          id: string;
          odometer_reading: number | null;
          vehicle_id: string;
        };
        Insert: {
          cost_cents?: number | null;
          filled_at: string;
          gallons?: number | null;
          id?: string;
          odometer_reading?: number | null;
          vehicle_id: string;
        };
        Update: {
          cost_cents?: number | null;
          filled_at?: string;
          gallons?: number | null;
          id?: string;
          odometer_reading?: number | null;
          vehicle_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'vehicle_fuel_logs_vehicle_id_fkey';
          columns: ['vehicle_id'];
          isOneToOne: false;
          referencedRelation: 'vehicles';
          referencedColumns: ['id'];
        }];
      };
      vehicle_insurance_policies: {
        Row: {
          coverage_ends_at: string;
          coverage_starts_at: string | null;
          id: string;
          policy_number: string | null;
          premium_cents: number | null;
          provider: string;
          vehicle_id: string;
        };
        Insert: {
          coverage_ends_at: string;
          coverage_starts_at?: string | null;
          id?: string;
          policy_number?: string | null;
          premium_cents?: number | null;
          provider: string;
          vehicle_id: string;
        };
        Update: {
          coverage_ends_at?: string;
          coverage_starts_at?: string | null;
          id?: string;
          policy_number?: string | null;
          premium_cents?: number | null;
          provider?: string;
          vehicle_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'vehicle_insurance_policies_vehicle_id_fkey';
          columns: ['vehicle_id'];
          isOneToOne: false;
          referencedRelation: 'vehicles';
          referencedColumns: ['id'];
        }];
      };
      vehicle_maintenance_logs: {
        Row: {
          cost: number | null;
          description: string;
          id: string;
          next_service_due_date: string | null;
          next_service_due_mileage: number | null;
          performed_at: string;
          vehicle_id: string;
        };
        Insert: {
          cost?: number | null;
          description: string;
          id?: string;
          next_service_due_date?: string | null;
          next_service_due_mileage?: number | null;
          performed_at: string;
          vehicle_id: string;
        };
        Update: {
          cost?: number | null;
          description?: string;
          id?: string;
          next_service_due_date?: string | null;
          next_service_due_mileage?: number | null;
          performed_at?: string;
          vehicle_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'vehicle_maintenance_logs_vehicle_id_fkey';
          columns: ['vehicle_id'];
          isOneToOne: false;
          referencedRelation: 'vehicles';
          referencedColumns: ['id'];
        }];
      };
      vehicle_mileage_logs: {
        Row: {
          id: string;
          logged_at: string;
          odometer_reading: number;
          vehicle_id: string;
        };
        Insert: {
          id?: string;
          logged_at: string;
          odometer_reading: number;
          vehicle_id: string;
        };
        Update: {
          id?: string;
          logged_at?: string;
          odometer_reading?: number;
          vehicle_id?: string;
        };
        Relationships: [{
          foreignKeyName: 'vehicle_mileage_logs_vehicle_id_fkey';
          columns: ['vehicle_id'];
          isOneToOne: false;
          referencedRelation: 'vehicles';
          referencedColumns: ['id'];
        }];
      };
      vehicles: {
        Row: {
          assigned_team_member_id: string | null;
          business_id: string;
          color: string | null;
          current_mileage: number | null;
          id: string;
          license_plate: string | null;
          make: string | null;
          model: string | null;
          name: string;
          notes: string | null;
          status: 'active' | 'in_shop' | 'retired';
          vin: string | null;
          year: number | null;
        };
        Insert: {
          assigned_team_member_id?: string | null;
          business_id: string;
          color?: string | null;
          current_mileage?: number | null;
          id?: string;
          license_plate?: string | null;
          make?: string | null;
          model?: string | null;
          name: string;
          notes?: string | null;
          status?: 'active' | 'in_shop' | 'retired';
          vin?: string | null;
          year?: number | null;
        };
        Update: {
          assigned_team_member_id?: string | null;
          business_id?: string;
          color?: string | null;
          current_mileage?: number | null;
          id?: string;
          license_plate?: string | null;
          make?: string | null;
          model?: string | null;
          name?: string;
          notes?: string | null;
          status?: 'active' | 'in_shop' | 'retired';
          vin?: string | null;
          year?: number | null;
        };
        Relationships: [{
          foreignKeyName: 'vehicles_assigned_team_member_id_fkey';
          columns: ['assigned_team_member_id'];
          isOneToOne: false;
          referencedRelation: 'team_members';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'vehicles_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }];
      };
      warehouses: {
        Row: {
          business_id: string;
          id: string;
          is_default: boolean;
          name: string;
          parent_warehouse_id: string | null;
          vehicle_id: string | null;
        };
        Insert: {
          business_id: string;
          id?: string;
          is_default?: boolean;
          name: string;
          parent_warehouse_id?: string | null;
          vehicle_id?: string | null;
        };
        Update: {
          business_id?: string;
          id?: string;
          is_default?: boolean;
          name?: string;
          parent_warehouse_id?: string | null;
          vehicle_id?: string | null;
        };
        Relationships: [{
          foreignKeyName: 'warehouses_business_id_fkey';
          columns: ['business_id'];
          isOneToOne: false;
          referencedRelation: 'businesses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'warehouses_parent_warehouse_id_fkey';
          columns: ['parent_warehouse_id'];
          isOneToOne: false;
          referencedRelation: 'warehouses';
          referencedColumns: ['id'];
        }, {
          foreignKeyName: 'warehouses_vehicle_id_fkey';
          columns: ['vehicle_id'];
          isOneToOne: false;
          referencedRelation: 'vehicles';
          referencedColumns: ['id'];
        }];
      };
    };
    Views: { [_ in never]: never };
    Functions: {
      my_team_member_detail: {
        Args: {
          p_business_id: string;
        };
        Returns: {
          id: string;
          full_name: string;
          email: string | null;
          phone: string | null;
          next_of_kin_name: string | null;
          next_of_kin_phone: string | null;
          address: Json | null;
          share_location_enabled: boolean;
          avatar_url: string | null;
        }[];
      };
      team_member_detail: {
        Args: {
          p_member_id: string;
        };
        Returns: {
          id: string;
          business_id: string;
          user_id: string | null;
          full_name: string;
          email: string | null;
          role: string | null;
          role_id: string | null;
          avatar_url: string | null;
          is_active: boolean;
          joined_at: string | null;
          working_hours: Json | null;
          phone: string | null;
          address: Json | null;
          next_of_kin_name: string | null;
          next_of_kin_phone: string | null;
          calendar_feed_token: string | null;
        }[];
      };
    };
    Enums: { [_ in never]: never };
    CompositeTypes: { [_ in never]: never };
  };
};
