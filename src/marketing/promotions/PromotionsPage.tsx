/*
 * Lists the open event's promotions and lets the user create, edit, delete and refresh them. Two
 * queries feed the table: the promotions decide whether there is a list to show, while the
 * redemptions only add figures and may fail without hiding it. The page holds which promotion is
 * being edited and mounts `PromotionModal` for it. Deleting asks first and then sends a disable
 * request built from the row.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { refreshEvent } from "@/kernel/cache/refresh";
import { isEventCancelled } from "@/kernel/events/event-time";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { buildDisablePayload, getCodesExcludingPromotion } from "./promotion-form";
import { disablePromotion, promotionsQuery, redemptionsQuery, type Promotion } from "../promotion-service";
import { PromotionModal } from "./PromotionModal";
import { PromotionsTable } from "./PromotionsTable";

export function PromotionsPage() {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const { t: common } = useTranslation();
  const event = useOpenEvent();
  const isCancelled = isEventCancelled(event);
  const promotions = useQuery(promotionsQuery(event.id));
  const redemptions = useQuery(redemptionsQuery(event.id));
  // Holds three states: undefined is closed, `{}` is a new promotion and `{ opened }` an existing
  // one. Keeping only the promotion would make closed and new look the same.
  const [editor, setEditor] = useState<{ opened?: Promotion }>();
  // Looked up again by id so that a refetched list reaches the open dialog. If the id has left the
  // list, the promotion as it was opened is kept, otherwise the dialog would turn into a create
  // form.
  const edited = promotions.data?.find(({ id }) => id === editor?.opened?.id) ?? editor?.opened;

  const remove = useWrite({
    write: (promotion: Promotion, attempt) =>
      disablePromotion(promotion.id, event.id, buildDisablePayload(promotion), attempt),
    refreshes: { eventId: event.id },
    success: t("deleteSuccess"),
    // An empty name falls back to a general wording. The question appears through `remove.dialog`,
    // so that has to stay rendered below.
    confirm: ({ name }) => ({
      title: t("deleteTitle"),
      message: (
        <>
          {t("deleteConfirmPrefix")} <strong>{name || t("thisPromotion")}</strong>
          {t("deleteConfirmSuffix")}
        </>
      ),
      confirmLabel: common("delete"),
      tone: "danger",
    }),
  });

  return (
    <DashboardSectionShell
      title={t("title")}
      className="eventpromotion"
      actions={
        <Button startIcon={<Icon name="plus" />} disabled={isCancelled} onClick={() => setEditor({})}>
          {t("createTitle")}
        </Button>
      }
      secondaryActions={[
        {
          label: t("refresh"),
          startIcon: "refresh",
          isLoading: promotions.isRefetching || redemptions.isRefetching,
          // The promise is dropped on purpose, since the button takes its loading state from the
          // two queries' `isRefetching`.
          onClick: () => void refreshEvent(event.id),
        },
      ]}
    >
      {isCancelled && <Callout iconName="info">{t("eventCancelled")}</Callout>}
      {redemptions.isError && promotions.isSuccess && <Callout iconName="warning">{t("figuresFailed")}</Callout>}
      <LoadState
        of={promotions}
        empty={<EmptyState iconName="promotions" title={t("emptyTitle")} description={t("emptyMessage")} />}
      >
        {(rows) => (
          <>
            <UnpublishedNotice eventId={event.id} />
            <PromotionsTable
              promotions={rows}
              redemptions={redemptions.data?.promo_code_sales}
              onOpen={(opened) => setEditor({ opened })}
              onDelete={remove.start}
            />
          </>
        )}
      </LoadState>
      {editor && (
        <PromotionModal
          promotion={edited}
          existingCodes={getCodesExcludingPromotion(promotions.data ?? [], edited)}
          onClose={() => setEditor(undefined)}
        />
      )}
      {remove.dialog}
    </DashboardSectionShell>
  );
}
