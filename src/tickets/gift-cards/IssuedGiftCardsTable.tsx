/*
 * Shows the certificates issued for the open event in a searchable, paged table, or a hint when
 * there are none. A row holds just the id of its certificate type, so its worth is put into words
 * by looking that type up in the list handed in. The rows come from the query that the issuing
 * dialog also reads, so both work from one cached list.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { PersonCell } from "@/kit/table/PersonCell";
import { fullNameOf } from "../recipients/recipients";
import { issuedGiftCardsQuery, type GiftCardType, type IssuedGiftCard } from "./gift-cards";
import { useGiftCardWords } from "./useGiftCardWords";

export function IssuedGiftCardsTable({ types }: { types: GiftCardType[] }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { eventId, money, worthOf } = useGiftCardWords();
  const issued = useQuery(issuedGiftCardsQuery(eventId));

  // A missing or zero quantity means that the certificate is worth money. Otherwise the number
  // stands before the name of the ticket group, as in "2 × Pottery Wheel". If the type isn't among
  // `types`, a general word for a ticket takes the place of its name, so the row can still be
  // read.
  function worthOfIssued({ giftCardId, amount, quantity }: IssuedGiftCard): string {
    const card = types.find(({ id }) => id === giftCardId);
    return quantity ? `${format.number(quantity)} × ${card ? worthOf(card) : t("giftCard.ticket")}` : money(amount);
  }

  return (
    <LoadState
      of={issued}
      empty={
        <EmptyState
          iconName="ticket-discount"
          title={t("giftCards.noneIssued")}
          description={t("giftCards.noneIssuedHint")}
        />
      }
    >
      {(cards) => (
        <DataTable
          aria-label={t("giftCards.issued")}
          data={cards}
          getRowId={({ id }) => id}
          isSearchable
          isPaginationEnabled
          initialPageSize={20}
          columns={[
            {
              key: "holder",
              title: t("common:personName"),
              width: "minmax(200px, 2fr)",
              isMobileSummary: true,
              render: (card) => <PersonCell variant="condensed" name={fullNameOf(card)} email={card.email} />,
              copyValueNormalizer: (card) => `${fullNameOf(card)} ${card.email}`,
            },
            { key: "code", title: t("giftCard.code") },
            { key: "worth", title: t("giftCard.worth"), isMobileSummary: true, render: worthOfIssued },
            { key: "note", title: t("giftCard.note"), render: ({ note }) => note || "—" },
            {
              key: "createdAt",
              title: t("giftCards.issued"),
              sortable: true,
              render: ({ createdAt }) => format.day(createdAt),
            },
            {
              key: "expiresAt",
              title: t("giftCard.expires"),
              sortable: true,
              // Dates are put into words for display here, while the row itself keeps the value as
              // it was read.
              render: ({ expiresAt }) => format.day(expiresAt),
            },
          ]}
        />
      )}
    </LoadState>
  );
}
