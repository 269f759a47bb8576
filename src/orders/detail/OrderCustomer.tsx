/*
 * Shows the person behind an order in a compact cell, and supplies the copy helper and the
 * callback type that neighbouring parts of the order share.
 */
import { useTranslation } from "react-i18next";
import { copyAndTell } from "@/kit/actions/copy-text";
import { PersonCell } from "@/kit/table/PersonCell";
import { customerEmailOf, fullName, type Order } from "./order";

export type OpenCustomer = (customer: { customerId: string; email: string }) => void;

/** Copies a text, and says whether that worked. */
export function useCopy() {
  const { t } = useTranslation("orders", { keyPrefix: "detail" });
  return (text: string) => copyAndTell(text, t("copied"), t("copyFailed"));
}

interface OrderCustomerProps {
  order: Order;
  /**
   * Takes the place of the customer's email in the cell. Only null and undefined fall back to the
   * email; an empty string counts as given.
   */
  line?: string;
  isEmailLink?: boolean;
}

/** Who placed an order, and whether they have been before. */
export function OrderCustomer({ order, line, isEmailLink }: OrderCustomerProps) {
  const { t } = useTranslation("orders", { keyPrefix: "customerType" });
  const { eventsAttended, isReturningCustomer } = order;
  // The yes-or-no flag speaks only where the count of events is null: null with true gives
  // "returning", null with false gives "new". With a count, or with both null, this is false and
  // the cell gets no note.
  const kind = eventsAttended === null && isReturningCustomer !== null && t(isReturningCustomer ? "returning" : "new");
  return (
    <PersonCell
      variant="condensed"
      name={fullName(order.billingFirstName, order.billingLastName) || customerEmailOf(order)}
      email={line ?? customerEmailOf(order)}
      isEmailLink={isEmailLink}
      imageUrl={order.profileImageUrl}
      eventsAttended={eventsAttended}
      eventsAttendedLabel={eventsAttended === null ? undefined : t("eventsAttended", { count: eventsAttended })}
      newBadgeText={t("new")}
      note={kind}
    />
  );
}
