export { SumUpReturn as default } from '@/shell/placeholder-screen';
