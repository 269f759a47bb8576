import type { TFunction } from "i18next";

/** How an order was paid, in the user's language. The server sends an English name, or that of a provider. */
export const paymentMethodLabel = (name: string, t: TFunction): string =>
  t(`orders:payment.methods.${name.toLowerCase().replaceAll(" ", "_")}`, { defaultValue: name });
