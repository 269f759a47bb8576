/*
 * Lists the gift card types with a menu to edit or delete each one. Editing mounts the dialog for
 * the chosen card. Deleting takes one of two paths: a card in use only brings up a warning, while
 * any other goes through a confirmed write that refreshes the event's gift card data.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DataTable } from "@/kit/table/DataTable";
import { DELETE_GIFT_CARD, giftCardsPath, type GiftCardType } from "./gift-cards";
import { GiftCardTypeDialog } from "./GiftCardTypeDialog";
import { useGiftCardWords } from "./useGiftCardWords";

export function GiftCardTypesTable({ types }: { types: GiftCardType[] }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { eventId, currency, worthOf } = useGiftCardWords();
  // Holds the card as it was when chosen, and a refetch of the list doesn't replace it. The dialog
  // exists only while this is set, so each opening starts with that card's values.
  const [edited, setEdited] = useState<GiftCardType>();
  const [isWarning, setWarning] = useState(false);
  const remove = useWrite({
    // The question set under confirm comes before this request and appears through remove.dialog,
    // which therefore has to stay in the output below.
    write: ({ id }: GiftCardType) => DELETE_GIFT_CARD(eventId, id),
    refreshes: { path: giftCardsPath(eventId) },
    success: t("giftCertificates.successDeleted"),
    failure: t("giftCertificates.deleteFailed"),
    confirm: {
      title: t("common:areYouSure"),
      message: t("giftCard.confirmDelete"),
      confirmLabel: t("common:delete"),
      tone: "danger",
    },
  });

  return (
    <>
      <DataTable
        aria-label={t("giftCards.types")}
        data={types}
        getRowId={({ id }) => id}
        columns={[
          {
            key: "worth",
            title: t("giftCard.worth"),
            width: "minmax(200px, 2fr)",
            isMobileSummary: true,
            isPrimaryTextColor: true,
            render: worthOf,
          },
          {
            key: "kind",
            title: t("common:type"),
            // There is no stored kind to read: a card with a ticket group is a ticket card, and
            // one without is worth an amount.
            render: ({ ticketGroupId }) => t(ticketGroupId ? "giftCard.ticket" : "common:amount"),
          },
          {
            key: "enabled",
            title: t("common:status"),
            render: ({ enabled }) => (
              <Badge
                variant={enabled ? "success" : "silver"}
                text={t(enabled ? "common:enabled" : "common:disabled")}
              />
            ),
          },
          {
            key: "groupItemPrice",
            title: t("giftCard.itemPriceAverage"),
            align: "right",
            // An item price means something only for a ticket card. For an amount card null is
            // passed, so that a leftover figure isn't shown as its price.
            render: (card) => format.money(card.ticketGroupId ? card.groupItemPrice : null, currency),
          },
          { key: "duration", title: t("giftCard.durationMonths"), align: "right" },
        ]}
        rowMenu={(card) => [
          { label: t("common:edit"), onClick: () => setEdited(card) },
          {
            label: t("common:delete"),
            variant: "danger",
            // A card in use never reaches the delete request from here; the warning has a single
            // button, which just closes it. The flag comes from the loaded list, so it is as
            // recent as the last fetch.
            onClick: () => (card.isUsed ? setWarning(true) : remove.start(card)),
          },
        ]}
      />
      {edited && <GiftCardTypeDialog card={edited} types={types} onClose={() => setEdited(undefined)} />}
      <BaseModal
        isOpen={isWarning}
        title={t("common:warning")}
        onClose={() => setWarning(false)}
        actions={<Button onClick={() => setWarning(false)}>{t("giftCard.ok")}</Button>}
      >
        <p>{t("giftCard.usedWarning")}</p>
        <p className="tw:mt-2 tw:text-ink-soft">{t("giftCard.usedHint")}</p>
      </BaseModal>
      {remove.dialog}
    </>
  );
}
