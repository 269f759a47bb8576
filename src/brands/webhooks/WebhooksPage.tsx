/*
 * Shows one owner's webhooks and opens the form and the delete confirmation over them. The open
 * section and the viewer make up the owner, which goes to the query, the rows, the form and the
 * delete write, so they work for the same list. Adding and editing share one piece of state that
 * opens the modal, while deleting goes through a write hook that brings its own dialog.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { webhooksWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWebhookWrite } from "./useWebhookWrite";
import type { Webhook } from "./webhook";
import { WebhookFormModal } from "./WebhookFormModal";
import { WebhookRow } from "./WebhookRow";
import { WebhooksApi, webhooksQuery, type WebhookOwner } from "./webhooks-api";

/**
 * Texts for load failures by HTTP status. A 500 finds no entry here, and a failure without a
 * status is looked up as 0, so both end at "errors.loadFailed".
 */
const LOAD_FAILURES: Record<number, string> = { 403: "errors.loadNoAccess", 404: "errors.loadNotFound" };

/** The webhooks of the open brand, tour or event. */
export function WebhooksPage() {
  const { section, viewer } = useFrameNavigation();
  // Without a section nothing is rendered, so the list and its query mount only once there is a
  // complete owner.
  return section && <WebhooksList owner={{ scope: section.kind, scopeId: section.id, viewerId: viewer.user.id }} />;
}

function WebhooksList({ owner }: { owner: WebhookOwner }) {
  const { t } = useTranslation("webhooks");
  const { data: webhooks, isError, error, isPending, isFetching, refetch } = useQuery(webhooksQuery(owner));
  // Undefined keeps the modal closed, an empty object opens it for a new webhook, and an object
  // with a webhook opens it to edit that one.
  const [form, setForm] = useState<{ webhook?: Webhook }>();
  const { anchors } = webhooksWalkthrough;
  // Waits for the first answer, because neither the add button nor the list is rendered before it.
  // An empty list counts too, as an empty array is truthy.
  useWalkthrough(webhooksWalkthrough, { enabled: !!webhooks });

  const remove = useWebhookWrite(owner, {
    action: "delete",
    write: (webhook: Webhook) => WebhooksApi.deleteWebhook(webhook),
    // The id comes from the webhook passed to start, not from the server's answer, which is
    // ignored.
    patch: (all, _, { id }) => all.filter((each) => each.id !== id),
    success: t("toast.deleted"),
    confirm: ({ url }) => ({
      title: t("delete.title"),
      message: (
        <>
          <strong className="tw:mb-2 tw:block tw:wrap-anywhere">{url}</strong>
          {t("delete.message")}
        </>
      ),
      confirmLabel: t("delete.confirm"),
      tone: "danger",
    }),
  });

  const addButton = (
    <Button startIcon={<Icon name="plus" />} data-walkthrough={anchors.add} onClick={() => setForm({})}>
      {t("actions.add")}
    </Button>
  );

  // The add button stands in the header when there are rows and in the empty state when there are
  // none, so its anchor is never on the page twice. After a failed refetch the retry panel can
  // stand above rows loaded earlier.
  return (
    <DashboardSectionShell
      width="focused"
      title={t("page.title")}
      subtitle={t(`page.subtitle.${owner.scope}`)}
      actions={!!webhooks?.length && addButton}
      walkthroughId={anchors.intro}
    >
      {isPending && <LoadingPanel rows={3} />}
      {isError && (
        <RetryPanel
          title={t("errors.loadTitle")}
          message={t(LOAD_FAILURES[failureStatus(error) ?? 0] ?? "errors.loadFailed")}
          isRetrying={isFetching}
          onRetry={refetch}
        />
      )}
      {!isError && webhooks?.length === 0 && (
        <EmptyState iconName="link" title={t("empty.title")} description={t("empty.description")} actions={addButton} />
      )}
      {!!webhooks?.length && (
        <ul aria-label={t("list.label")} data-walkthrough={anchors.list} className="tw:flex tw:flex-col tw:gap-3">
          {webhooks.map((webhook, index) => (
            <WebhookRow
              key={webhook.id}
              owner={owner}
              webhook={webhook}
              isFirst={index === 0}
              onEdit={() => setForm({ webhook })}
              onDelete={() => remove.start(webhook)}
            />
          ))}
        </ul>
      )}
      {form && <WebhookFormModal owner={owner} webhook={form.webhook} onClose={() => setForm(undefined)} />}
      {remove.dialog}
    </DashboardSectionShell>
  );
}
