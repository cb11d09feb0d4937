import { useIsFocused, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useId } from 'react';

export interface CustomerChoice {
  id: string;
  fullName: string;
}

/** Who has been added for a field, until its page is in front again. */
const added = new Map<string, CustomerChoice>();

/** Leads from a field to the form for a new customer; back on the field's page, the new one is chosen. */
export function useAddCustomer(onAdded: (customer: CustomerChoice) => void): () => void {
  const field = useId();
  const router = useRouter();
  const inFront = useIsFocused();
  const take = useEffectEvent(() => {
    const customer = added.get(field);
    added.delete(field);
    if (customer) onAdded(customer);
  });
  useEffect(() => {
    if (inFront) take();
  }, [inFront]);
  return () => router.navigate({ pathname: '/customer/new', params: { field } });
}

/** Leaves the form for a new customer: for the field that asked for one, or for the customer's own page. */
export function useLeaveWithCustomer(field: string | undefined): (customer: CustomerChoice) => void {
  const router = useRouter();
  return (customer) => {
    if (field === undefined || !router.canGoBack()) return router.replace(`/customer/${customer.id}`);
    added.set(field, customer);
    router.back();
  };
}
