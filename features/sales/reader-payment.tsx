/** No card reader can be paid on yet, so no payment comes back. */
export const ReaderPaymentReturn = () => null;
