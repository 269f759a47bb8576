/*
 * Shows an event's gift cards on two tabs, the issued ones and their types, and opens the dialogs
 * that create a type or issue cards. One query supplies the types to both tables and both dialogs,
 * and a single state value decides which dialog is mounted, so the two can't be open together.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { PageTabs } from "@/kit/tabs/PageTabs";
import { giftCardTypesQuery } from "./gift-cards";
import { GiftCardTypeDialog } from "./GiftCardTypeDialog";
import { GiftCardTypesTable } from "./GiftCardTypesTable";
import { IssuedGiftCardsTable } from "./IssuedGiftCardsTable";
import { IssueGiftCardsDialog } from "./IssueGiftCardsDialog";

export function EventGiftCards() {
  const { t } = useTranslation("events");
  const query = useQuery(giftCardTypesQuery(useOpenEvent().id));
  // Undefined means closed. A closed dialog is unmounted, so it starts afresh the next time.
  const [dialog, setDialog] = useState<"type" | "issue">();
  const close = () => setDialog(undefined);
  // While the query has no data the list is empty, which hides both header buttons. With no types
  // at all, creating one is offered by the empty state instead.
  const types = query.data ?? [];
  // Only enabled types can be issued, and without one the issue button is absent. Both tables
  // still get the full list, disabled types included.
  const issuable = types.filter(({ enabled }) => enabled);

  return (
    <DashboardSectionShell
      title={t("giftCards.title")}
      subtitle={t("giftCards.subtitle")}
      secondaryActions={[
        types.length > 0 && { label: t("giftCard.createGiftCertificate"), onClick: () => setDialog("type") },
      ]}
      actions={
        issuable.length > 0 && <Button onClick={() => setDialog("issue")}>{t("giftCard.issueGiftCertificates")}</Button>
      }
    >
      <LoadState
        of={query}
        empty={
          <EmptyState
            iconName="ticket-discount"
            title={t("giftCards.noTypes")}
            description={t("giftCards.noTypesHint")}
            actions={<Button onClick={() => setDialog("type")}>{t("giftCard.createGiftCertificate")}</Button>}
          />
        }
      >
        {() => (
          <PageTabs
            label={t("giftCards.title")}
            tabs={[
              { value: "issued", label: t("giftCards.issued"), content: <IssuedGiftCardsTable types={types} /> },
              { value: "types", label: t("giftCards.types"), content: <GiftCardTypesTable types={types} /> },
            ]}
          />
        )}
      </LoadState>
      {dialog === "type" && <GiftCardTypeDialog types={types} onClose={close} />}
      {dialog === "issue" && <IssueGiftCardsDialog types={issuable} onClose={close} />}
    </DashboardSectionShell>
  );
}
