/*
 * Shows one webhook as a card in the list, where it can be switched on and off, tested, and handed
 * to the parent for editing or deleting. The switch and the test are two separate writes, and
 * while either is pending the switch and the test, edit and delete buttons are disabled, so the
 * two can't overlap. The outcome of a test is kept in the row's own state with the address it was
 * sent to, and is shown only while the webhook still has that address.
 */
import { Pencil, Trash2 } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { Badge } from "@/kit/badges/Badge";
import { Toggle } from "@/kit/inputs/Toggle";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { webhooksWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWebhookWrite, withWebhook } from "./useWebhookWrite";
import { formatsOf, inputOf, isEventChange, NOTIFICATION_TYPES, webhookErrorMessage } from "./webhook";
import type { Webhook, WebhookTestResult } from "./webhook";
import { WebhooksApi, type WebhookOwner } from "./webhooks-api";

/**
 * Told apart by shape: a string while the test is on its way, an object with `failure` when the
 * request itself failed, and otherwise the result that the API gave.
 */
type WebhookTestState = "sending" | { failure: unknown } | WebhookTestResult;

interface Props {
  owner: WebhookOwner;
  webhook: Webhook;
  /**
   * Only the first row carries the walkthrough's anchor, so that it points at a single test
   * button.
   */
  isFirst: boolean;
  onEdit: () => void;
  onDelete: () => void;
}

export function WebhookRow({ owner, webhook, isFirst, onEdit, onDelete }: Props) {
  const { t } = useTranslation("webhooks");
  const format = useFormat();
  const { url, urlIsPartial, notificationType, responseFormat, enabled, createdAt } = webhook;
  const [test, setTest] = useState<{ url: string; state: WebhookTestState }>();

  const toggle = useWebhookWrite(owner, {
    action: "toggle",
    // The update sends the webhook's settings as this row has them, with only the switch changed.
    // `enabled` must come after the spread, or the old value would win.
    write: (isOn: boolean) => WebhooksApi.updateWebhook(webhook, { ...inputOf(webhook), enabled: isOn }),
    patch: withWebhook,
    // The text follows what the user asked for, not the webhook in the answer.
    success: (_, isOn) => t(isOn ? "toast.turnedOn" : "toast.turnedOff"),
  });
  // Has no `patch` and no `success` text, unlike the switch: a test's outcome is told in the row,
  // by `sendTest`.
  const tryOut = useWebhookWrite(owner, { action: "test", write: WebhooksApi.sendTest });
  const isBusy = toggle.isPending || tryOut.isPending;

  async function sendTest() {
    // Replaces the outcome of an earlier test at once, so an old result isn't taken for the new
    // one.
    setTest({ url, state: "sending" });
    const state = await tryOut(webhook).catch((failure: unknown) => {
      // The row of a webhook that was deleted or changed is about to change too, so a toast tells of that.
      if ([404, 409].includes(failureStatus(failure) ?? 0)) return undefined;
      // Claimed because the row shows this failure itself. A 404 or 409 has already left above
      // without being claimed. A failure that has no status counts as 0 there, matches neither,
      // and so is shown here.
      claimFailure(failure);
      return { failure };
    });
    // Undefined, after a 404 or 409, also takes away the line that says the test is being sent.
    setTest(state && { url, state });
  }

  // A type or format that this page doesn't know has no key, and its label then falls back to the
  // text for others.
  const typeKey = NOTIFICATION_TYPES[notificationType];
  const formatKey = formatsOf(notificationType)[responseFormat];
  const name = webhook.createdBy?.name;
  const date = format.day(createdAt, { fallback: "" });
  // With a name, the date decides between two texts; without one, the date stands alone or the
  // entry is falsy. Falsy entries are filtered out before the join, so no separator is left
  // hanging.
  const facts = [
    t("list.format", { format: t(formatKey ? `formats.${formatKey}.label` : "formats.other") }),
    name ? t(date ? "list.addedByOn" : "list.addedBy", { name, date }) : date && t("list.addedOn", { date }),
  ];

  return (
    <SurfaceCard as="li" aria-label={url} className="tw:flex tw:flex-col tw:gap-3">
      <div className="tw:flex tw:items-start tw:justify-between tw:gap-4">
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
          <h2 className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-base tw:font-semibold">
            {t(typeKey ? `notificationTypes.${typeKey}.label` : "notificationTypes.other")}
            {webhook.source === "zapier" && <Badge size="small" variant="silver" text={t("list.fromZapier")} />}
          </h2>
          <p className="tw:flex tw:items-center tw:gap-2">
            <span className="tw:min-w-0 tw:font-mono tw:text-sm tw:wrap-anywhere">{url}</span>
            {!urlIsPartial && (
              <Clipboard
                text={url}
                iconSize={16}
                ariaLabel={t("list.copyAddress")}
                tooltipText={t("copy.copy")}
                copiedTooltipText={t("copy.copied")}
              />
            )}
          </p>
          {urlIsPartial && <p className="tw:text-sm tw:text-ink-soft">{t("list.partialAddress")}</p>}
        </div>
        <Toggle
          className="tw:shrink-0"
          aria-label={t("list.toggleLabel", { url })}
          checked={toggle.pendingInput ?? enabled}
          onText={t("list.on")}
          offText={t("list.off")}
          disabled={isBusy}
          data-confirms
          onChange={(_, isOn) => toggle.start(isOn)}
        />
      </div>
      {owner.scope === "event" && isEventChange(notificationType) && (
        <Callout iconName="warning">{t("list.eventNotificationOnEvent")}</Callout>
      )}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <p className="tw:text-sm tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</p>
        <div className="tw:flex tw:items-center tw:gap-1">
          <Button
            variant="tertiary"
            size="sm"
            disabled={isBusy}
            data-confirms
            data-walkthrough={isFirst ? webhooksWalkthrough.anchors.test : undefined}
            onClick={sendTest}
          >
            {t("list.sendTest")}
          </Button>
          <Button
            variant="transparent"
            size="icon"
            aria-label={t("list.edit", { url })}
            startIcon={<Pencil size={16} />}
            disabled={isBusy}
            onClick={onEdit}
          />
          <Button
            variant="transparent"
            size="icon"
            aria-label={t("list.delete", { url })}
            startIcon={<Trash2 size={16} />}
            disabled={isBusy}
            onClick={onDelete}
          />
        </div>
      </div>
      {test?.url === url && <WebhookTestStatus state={test.state} />}
    </SurfaceCard>
  );
}

function WebhookTestStatus({ state }: { state: WebhookTestState }) {
  const { t } = useTranslation("webhooks");
  // The string has to be dealt with first, as `in` throws on anything that isn't an object.
  if (state === "sending") return <output className="tw:text-sm tw:text-ink-soft">{t("test.sending")}</output>;
  // A failure has no `delivered`, so `in` must be asked before the value is read. A result whose
  // `delivered` is false goes on to the warning below.
  if ("delivered" in state && state.delivered)
    return (
      <Callout role="alert" iconName="tick-circle">
        {t("test.delivered")}
      </Callout>
    );
  // Covers two kinds of bad outcome. With `failure`, the request for the test went wrong.
  // Otherwise the test was made but not delivered: a `statusCode` of 500 is told as the address's
  // answer, and null means that it gave none.
  return (
    <Callout role="alert" iconName="warning">
      {"failure" in state
        ? webhookErrorMessage(state.failure, "test", t)
        : t(state.statusCode === null ? "test.unreachable" : "test.answeredWith", { statusCode: state.statusCode })}
    </Callout>
  );
}
