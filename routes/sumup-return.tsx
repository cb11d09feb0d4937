export { SumUpReturn as default } from '@/features/invoices/reader-return';
