import { getI18n } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";

const quantities: Record<string, number | null> = {};

/** What `KitOrderFields` start with. */
export const NEW_KIT_ORDER = { quantities, neededFrom: "", neededUntil: "", deliveryLocation: "", note: "" };

// A bare number would make a list of the quantities.
export const quantityName = (itemId: string): string => `i${itemId}`;

export interface KitOrder {
  lines: { itemId: string; quantity: number }[];
  neededFrom: string;
  neededUntil: string;
  deliveryLocation: string;
  note: string;
}

/** The order that a form describes, which needs something in it. */
export function kitOrderOf({ quantities: chosen, ...order }: typeof NEW_KIT_ORDER): KitOrder {
  const lines = Object.entries(chosen).flatMap(([name, quantity]) =>
    quantity ? [{ itemId: name.slice(quantityName("").length), quantity }] : [],
  );
  if (!lines.length) throw new ShownFailure(getI18n().t("eventEquipment:errors.codes.nothing_ordered"));
  return {
    lines,
    neededFrom: order.neededFrom,
    neededUntil: order.neededUntil || order.neededFrom,
    deliveryLocation: order.deliveryLocation.trim(),
    note: order.note.trim(),
  };
}
