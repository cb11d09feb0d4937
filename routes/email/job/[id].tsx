export { EmailToJobScreen as default } from '@/features/messaging/mail/email-to-job-screen';
