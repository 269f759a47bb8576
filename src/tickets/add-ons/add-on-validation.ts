/*
 * Turns the values of the add-on form, or of a single variant, into messages by field path. Both
 * validators put a message or an empty result at each path and leave it to `onlyErrors` to keep
 * the real messages. The checks depend on each other: the stock limits the quantities, the price
 * decides how currency prices are judged, and `hasVariant` moves the stock check to the variants.
 */
import {
  checkAmount,
  checkCount,
  checkCurrencyPrices,
  checkRequired,
  hasRefusedSymbols,
  isNameTaken,
  onlyErrors,
} from "../form/checks";
import type { FieldErrors } from "../form/checks";
import { readAmount, readCount, type Translate } from "../form/figures";
import type { AddOnFormValues, VariantValues } from "./add-on-values";

const REQUIRED = { isRequired: true };

const checkName = (name: string, t: Translate) =>
  checkRequired(name, t) ?? (hasRefusedSymbols(name) && t("events:addons.validation.nameInvalidSymbols"));

/** Messages by the path of their field, in the order of the form. */
export function validateAddOnValues(values: AddOnFormValues, t: Translate): FieldErrors {
  const hasStock = !values.stockUnlimited && !values.hasVariant;
  // Infinity stands for no limit, also when the stock can't be read, so a bad stock gives its own
  // message and none about quantities. With a stock of "10", a quantity of "12" is refused and
  // "10" passes.
  const stock = (hasStock ? readCount(values.stock) : null) ?? Infinity;
  // An empty quantity counts as 0, and text that isn't a number compares as false, so neither is
  // reported here.
  const checkWithinStock = (quantity: string) =>
    Number(quantity) > stock ? t("events:addons.validation.lessThanOrEqualStock") : undefined;
  // With a price of "0", an empty EUR price is accepted; with "5", a EUR price of "0" is an error.
  const isPaid = (readAmount(values.price, values.selectedCurrency) ?? 0) > 0;
  // Variants are demanded only while the add-on has no id, since a saved group has its variants
  // stored separately. For `maxQuantity` the stock comes first, and the general count check runs
  // only if that finds nothing.
  return onlyErrors({
    name: checkName(values.name, t),
    price: checkAmount(values.price, values.selectedCurrency, t, REQUIRED),
    stock: hasStock && checkCount(values.stock, 0, t, REQUIRED),
    ...checkCurrencyPrices(values.currencies, isPaid, t),
    variants:
      values.hasVariant && !values.id && !values.variants.length && t("events:addons.validation.variantRequired"),
    prerequisiteTicketTypeIds:
      values.ticketTypeNeeded &&
      !values.prerequisiteTicketTypeIds.length &&
      t("events:addons.validation.selectAtLeastOneTicketType"),
    maxQuantity: checkWithinStock(values.maxQuantity) ?? checkCount(values.maxQuantity, 0, t),
    limitPerTicket: checkCount(values.limitPerTicket, 0, t),
    ...Object.fromEntries(
      values.maxQuantityPerTicketType.map(({ quantity }, index) => [
        `maxQuantityPerTicketType.${index}.quantity`,
        checkWithinStock(quantity),
      ]),
    ),
  });
}

/** `others` are the add-on's other variants. */
export function validateVariant(
  variant: VariantValues,
  others: readonly { name: string }[],
  t: Translate,
): FieldErrors {
  // Only names go into the comparison, so other fields of the siblings can't influence it.
  const siblings = others.map(({ name }) => ({ name }));
  return onlyErrors({
    name: isNameTaken(variant, siblings)
      ? t("events:addons.validation.duplicateVariantName")
      : checkName(variant.name, t),
    stock: !variant.stockUnlimited && checkCount(variant.stock, 0, t, REQUIRED),
  });
}
