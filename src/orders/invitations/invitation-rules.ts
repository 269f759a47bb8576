import type { TFunction } from "i18next";
import type { RecipientLayout } from "@/kernel/imports/recipient-file";
import { isValidEmail } from "@/kit/values/email-address";
import { comma } from "@/kit/values/sentences";
import { MOST_PER_GUEST, readTicketCount } from "../guest-upload";
import type { Invitation, InvitationRecipient, LinkInvitation, TicketChoices } from "../invitation-service";

export const ANY_TICKETS: TicketChoices = { ticketTypeIds: [], hiddenTicketTypeIds: [], ticketHold: "" };

/** The names of what an invitation is for; "" where it is for anything. */
export const unlockedTypesOf = ({ ticketType, ticketTypes }: Pick<LinkInvitation, "ticketType" | "ticketTypes">) =>
  [...new Set(ticketTypes.map(({ name, displayName }) => displayName || name))].join(comma()) || ticketType;

export const invitedAmong = (invitations: Invitation[]) =>
  invitations
    .filter(({ status }) => status !== "withdrawn")
    .map(({ firstName, lastName, email }) => ({ name: `${firstName} ${lastName}`, email }));

/** Every purchase takes a ticket, so there can't be more purchases than tickets. */
export const withUsesCapped = <Limits extends { maxQuantity: number; maxUses: number }>(limits: Limits): Limits =>
  limits.maxUses > limits.maxQuantity ? { ...limits, maxUses: limits.maxQuantity } : limits;

const countIn = (cell: string) => Math.min(Math.max(readTicketCount(cell), 1), MOST_PER_GUEST);

export function invitationFile(t: TFunction): RecipientLayout<InvitationRecipient> {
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
