/**
 * One guest's contact details and quantity, beside a cap of 50.
 */
export interface GuestRecipient {
  firstName: string;
  lastName: string;
  email: string;
  quantity: number;
}

export const MOST_PER_GUEST = 50;
