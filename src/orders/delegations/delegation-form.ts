/*
 * Rules and conversions for the delegation form that need several rows or fields at once. Both
 * validators return one entry per row, in row order, so a message lands on its own row.
 */
import type { TFunction } from "i18next";
import type { AccessEntry, AllocationDraft } from "../delegation-service";

export interface DelegationValues {
  name: string;
  types: AllocationDraft[];
  access: AccessEntry[];
}

export const GUEST_TICKET = 1;
export const INVITATION = 0;

export const NEW_ALLOCATION: AllocationDraft = {
  ticketTypeId: "",
  isGuestTicket: GUEST_TICKET,
  invitationTemplateId: null,
  maxQuantity: null,
};

/**
 * Marks later occurrences and spares the first: a, b, a gives false, false, true.
 */
const repeats = (keys: string[]) => keys.map((key, place) => keys.indexOf(key) < place);

export function validateAccess(access: AccessEntry[], t: TFunction) {
  // Case is ignored, and empty addresses aren't reported as duplicates.
  const isRepeated = repeats(access.map(({ email }) => email.toLowerCase()));
  return access.map(({ email }, place) => ({ email: !!email && isRepeated[place] && t("common:duplicate") }));
}

/** The rules over several rows. A type may come twice only as guest tickets and as invitations. */
export function validateDelegationForm({ types, access }: DelegationValues, t: TFunction) {
  const isRepeated = repeats(types.map((row) => `${row.isGuestTicket}-${row.ticketTypeId}`));
  return {
    types: types.map(({ ticketTypeId }, place) => ({
      ticketTypeId: !!ticketTypeId && isRepeated[place] && t("common:duplicate"),
    })),
    access: validateAccess(access, t),
  };
}

/**
 * Drops a template chosen before a row was switched to guest tickets.
 */
export const attributesOf = ({ name, types }: DelegationValues) => ({
  name: name.trim(),
  types: types.map((row) => (row.isGuestTicket ? { ...row, invitationTemplateId: null } : row)),
});
