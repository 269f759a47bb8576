/*
 * Works out what an invitation unlocks, whom invitations name, and how a line of an uploaded file
 * becomes a recipient. For a file, invitationFile supplies the columns, and its read turns a row's
 * cells into a recipient whose limits countIn and withUsesCapped have brought into range. Its
 * check then gives false for a good field and a message for a bad one, so a count that could not
 * be read is reported there.
 */
import type { TFunction } from "i18next";
import type { RecipientLayout } from "@/kernel/imports/recipient-file";
import { isValidEmail } from "@/kit/values/email-address";
import { comma } from "@/kit/values/sentences";
import { MOST_PER_GUEST, readTicketCount } from "../guest-upload";
import type { Invitation, InvitationRecipient, LinkInvitation } from "../invitation-service";
import type { ScheduledInvitation, TicketChoices } from "../invitation-service";

export const ANY_TICKETS: TicketChoices = { ticketTypeIds: [], hiddenTicketTypeIds: [], ticketHold: "" };

/** What an invitation is for. A type without a name was deleted, and nobody can buy it any more. */
export function unlockedTypesOf(
  { ticketType, ticketTypes }: Pick<LinkInvitation, "ticketType" | "ticketTypes">,
  t: TFunction,
): string {
  // The Set lists types of the same name once. Nameless types drop out, so a deleted type beside
  // one called Press leaves just "Press".
  const names = new Set(ticketTypes.map(({ name, displayName }) => displayName || name).filter(Boolean));
  // An empty list means that no type was singled out, while a list of nothing but nameless types
  // means that they are deleted.
  const unnamed = ticketTypes.length ? "events:invitation.deletedTicketType" : "events:invitation.anyTicketType";
  return [...names].join(comma()) || ticketType || t(unnamed);
}

/**
 * Status may be missing, and an entry without one counts as not withdrawn.
 */
type Invited = Pick<Invitation, "firstName" | "lastName" | "email"> & Partial<Pick<Invitation, "status">>;

export const invitedAmong = (invited: readonly Invited[]) =>
  invited
    .filter(({ status }) => status !== "withdrawn")
    .map(({ firstName, lastName, email }) => ({ name: `${firstName} ${lastName}`, email }));

/** Those to whom an invitation goes out later. */
export const recipientsOf = (scheduled: readonly ScheduledInvitation[]) =>
  scheduled.flatMap(({ recipients }) => recipients);

/** Every purchase takes a ticket, so there can't be more purchases than tickets. */
export const withUsesCapped = <Limits extends { maxQuantity: number; maxUses: number }>(limits: Limits): Limits =>
  limits.maxUses > limits.maxQuantity ? { ...limits, maxUses: limits.maxQuantity } : limits;

/**
 * With a most of 50, 75 becomes 50 and 0 becomes 1. NaN passes through both bounds unchanged, so
 * "3 tickets" stays NaN and check refuses it instead of inviting with a guessed number.
 */
const countIn = (cell: string) => Math.min(Math.max(readTicketCount(cell), 1), MOST_PER_GUEST);

export function invitationFile(t: TFunction): RecipientLayout<InvitationRecipient> {
  // The choices run from 1 to MOST_PER_GUEST, the same range that countIn enforces on a file.
  const options = Array.from({ length: MOST_PER_GUEST }, (_, place) => String(place + 1));
  const required = t("common:required");
  return {
    columns: [
      { name: "first_name", label: t("events:invitation.firstName") },
      { name: "last_name", label: t("events:invitation.lastName") },
      { name: "email", label: t("events:invitation.emailAddress") },
      { name: "maxQuantity", label: t("events:invitation.maxTickets"), options },
      { name: "maxUses", label: t("events:invitation.maxTransactions"), options },
    ],
    // Cells missing at the end of a short row read as empty text. The cap comes after both counts
    // are in range: 2 tickets and 5 purchases give 2 and 2.
    read: ([first_name = "", last_name = "", email = "", tickets = "", purchases = ""]) =>
      withUsesCapped({
        first_name,
        last_name,
        // How a file that was saved as UTF-7 writes the sign.
        email: email.replace("+AEA-", "@"),
        maxQuantity: countIn(tickets),
        maxUses: countIn(purchases),
      }),
    check: ({ first_name, email, maxQuantity, maxUses }) => ({
      first_name: !first_name && required,
      email: email ? !isValidEmail(email) && t("common:invalidEmail") : required,
      maxQuantity: !maxQuantity && required,
      maxUses: !maxUses && required,
    }),
    keyOf: ({ first_name, last_name, email }) => [first_name, last_name, email],
  };
}
