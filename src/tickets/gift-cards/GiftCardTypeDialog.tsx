/*
 * Creates or edits a gift card type, which is worth either a choice of amounts or a ticket from a
 * time slot group. Stored types are turned into typed values for the form and back into attributes
 * on saving, both times with the event's currency and the user's locale. An edit fetches the types
 * again and puts the user's changes onto the fresh copy before sending it whole.
 */
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { layOver } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useWrite } from "@/kernel/form/useWrite";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { formatMinorForInput, parseAmountToMinor } from "@/kernel/format/typed-amount";
import { useLocale } from "@/kernel/format/useLocale";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TagsField, ToggleField } from "@/kit/form/fields";
import { splitFigures } from "@/kit/inputs/add-tags";
import { sentences } from "@/kit/values/sentences";
import {
  CREATE_GIFT_CARD,
  giftCardDurationOptions,
  GiftCardKind,
  giftCardsPath,
  giftCardTypesQuery,
  NEW_GIFT_CARD,
  toGiftCardAttributes,
  UPDATE_GIFT_CARD,
  type GiftCardType,
  type GiftCardValues,
} from "./gift-cards";
import { useGiftCardWords } from "./useGiftCardWords";

interface GiftCardTypeDialogProps {
  /** Without it, a new one is created. */
  card?: GiftCardType;
  /**
   * Needed to refuse a ticket group that another type already uses. The edited card is left out of
   * that check, or it would collide with itself.
   */
  types: GiftCardType[];
  onClose: () => void;
}

/**
 * Parts of one label in reading order: each key is translated by itself and the results are
 * joined, so the order here is the order of the words on screen.
 */
const AMOUNT_INSTRUCTION = [
  "amountInstructionBefore",
  "spaceKey",
  "amountInstructionOr",
  "enterKey",
  "amountInstructionAfter",
];

/**
 * The kind is fixed once a card exists, and the fields below follow it: amounts for one kind,
 * group and item price for the other. The ticket group is locked too if the card is in use and its
 * group is still in the list; if that group is gone, another can be chosen.
 */
export function GiftCardTypeDialog({ card, types, onClose }: GiftCardTypeDialogProps) {
  const { t } = useTranslation("events");
  const locale = useLocale();
  const { eventId, currency, groups } = useGiftCardWords();
  /** What people have been told that they can get. */
  const isPromised = !!card?.isUsed && !!groups.data?.some(({ id }) => id === card.ticketGroupId);
  // The kind is derived from whether there is a ticket group. Amounts are stored in major units
  // but edited as text, so 12.5 in euros becomes 1250 minor units and then text in the user's
  // notation, which is how it will be parsed on saving. An amount that can't be converted shows as
  // 0.
  const valuesOf = (saved: GiftCardType) => ({
    ...saved,
    selectedFlag: saved.ticketGroupId ? GiftCardKind.TICKET : GiftCardKind.AMOUNT,
    amount: saved.amount.map((major) => formatMinorForInput(decimalToMinor(major, currency) ?? 0, currency, locale)),
  });
  const save = useWrite({
    // Saved holds the values that the user's edits started from. Comparing with them is what tells
    // an edit from a field left alone.
    async write({ values, saved }: Record<"values" | "saved", GiftCardValues>, attempt) {
      // The server takes the whole certificate, so the changes go onto its copy of this moment.
      const stored = card && (await queryClient.fetchQuery({ ...giftCardTypesQuery(eventId), staleTime: 0 }));
      // Finds nothing when creating, and also if the card has gone from the fresh list. The form's
      // values then go out as they are.
      const now = stored?.find(({ id }) => id === card?.id);
      // If the user changes the duration from 12 to 24 while a colleague changes the price, the
      // certificate goes out with both changes. Sending the form's values alone would put the old
      // price back.
      const whole = now ? layOver<GiftCardValues>(valuesOf(now), saved, values) : values;
      const attributes = toGiftCardAttributes(whole, currency, locale);
      // The choice depends on card and not on the fresh copy, so an edit never turns into a new
      // certificate, even if its card is no longer listed.
      return card
        ? UPDATE_GIFT_CARD(eventId, card.id, attributes, attempt)
        : CREATE_GIFT_CARD(eventId, attributes, attempt);
    },
    refreshes: { path: giftCardsPath(eventId) },
    success: t(card ? "giftCertificates.successUpdated" : "giftCertificates.successCreated"),
    failure: t(card ? "giftCertificates.somethingWentWrong" : "giftCertificates.error"),
  });

  return (
    <FormDialog
      title={t(card ? "giftCard.editGiftCertificate" : "giftCard.createGiftCertificate")}
      submitLabel={card ? undefined : t("giftCard.createGiftCertificate")}
      initialValues={card ? valuesOf(card) : NEW_GIFT_CARD}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <FieldRow>
            <SelectField
              name="selectedFlag"
              label={t("giftCard.certificateType")}
              options={[
                { value: GiftCardKind.AMOUNT, label: t("common:amount") },
                { value: GiftCardKind.TICKET, label: t("giftCard.ticket") },
              ]}
              disabled={!!card}
              required
            />
            <SelectField
              name="duration"
              label={t(card ? "giftCard.expirationDurationMonths" : "giftCard.durationMonths")}
              options={giftCardDurationOptions}
              required
            />
          </FieldRow>
          {values.selectedFlag === GiftCardKind.AMOUNT && (
            <TagsField
              allowSpaces={false}
              name="amount"
              label={sentences(...AMOUNT_INSTRUCTION.map((key) => t(`giftCard.${key}`)))}
              hint={t("giftCard.amountsHint", { currency })}
              required
              split={splitFigures}
              check={(amounts) =>
                amounts.some((typed) => !parseAmountToMinor(typed, currency, locale)) && t("validation.amountInvalid")
              }
            />
          )}
          {values.selectedFlag === GiftCardKind.TICKET && (
            <FieldRow>
              <SelectField
                name="ticketGroupId"
                label={t("giftCard.ticketType")}
                hint={
                  (isPromised && t("giftCard.ticketTypeIssued")) ||
                  (groups.data?.length === 0 && t("giftCard.needsTimeSlots"))
                }
                disabled={isPromised}
                isLoading={groups.isLoading}
                options={(groups.data ?? []).map(({ id, groupName }) => ({ value: id, label: groupName }))}
                required
                check={(groupId) =>
                  types.some(({ id, ticketGroupId }) => id !== card?.id && ticketGroupId === groupId) &&
                  t("giftCard.groupTaken")
                }
              />
              <MoneyField name="groupItemPrice" label={t("giftCard.itemPriceAverage")} currency={currency} />
            </FieldRow>
          )}
          {values.selectedFlag && (
            <>
              <ToggleField name="requiresShipping" label={t("giftCard.requiresShipping")} />
              <ToggleField name="enabled" label={t("common:enabled")} />
            </>
          )}
        </>
      )}
    </FormDialog>
  );
}
