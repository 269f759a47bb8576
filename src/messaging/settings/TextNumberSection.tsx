/*
 * Shows a brand's text number in a card and offers the steps that its status allows. The sender is
 * read by a query that goes on polling while the number waits for something, and the loaded record
 * is handed down to an inner component. That component picks one view by status and wires its
 * buttons to three writes: request, approve and release. Each write names the same path to
 * refresh, so the view follows from the sender that is read again, not from a status kept locally.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { toSnakeCase } from "@/kernel/api/record";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { useClientName } from "@/kernel/client-name";
import { useWrite, type Write } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button, type ButtonProps } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { messagingPath } from "../hub/messaging-api";
import { useIsKsStaff } from "../use-messaging-access";
import { senderPath, senderQuery, type SmsSender } from "./sms-sender";
import { TextNumberRequestDialog, type TextNumberRequest } from "./TextNumberRequestDialog";
import { useSenderWords } from "./useSenderWords";

/**
 * Milliseconds until the next look, for the two statuses in which the number still waits for
 * something. The others have no entry, so looking them up gives undefined and sets no timer.
 */
const LOOK_AGAIN_MS: Record<string, number> = { provisioning: 2000, pending_registration: 60_000 };

interface Props {
  brandId: string;
  brandName: string;
}

export function TextNumberSection(props: Props) {
  const { t } = useTranslation("messaging", { keyPrefix: "sms" });
  const sender = useQuery({
    ...senderQuery(props.brandId),
    // A truthy answer from looksAgainAfter wins over the table. Before the first load the status
    // is read as "", which has no entry, so the chain ends in false and this timer stays off. With
    // "provisioning" and nothing from looksAgainAfter, the next read comes after 2000 ms.
    refetchInterval: (query) => looksAgainAfter(query) || LOOK_AGAIN_MS[query.state.data?.status ?? ""] || false,
  });
  return (
    <Card title={t("title")} data-walkthrough="messaging-suite-text-number">
      <LoadState of={sender} failedTitle={t("loadFailed")} loading={<LoadingPanel rows={3} />}>
        {(data) => <TextNumber {...props} sender={data} />}
      </LoadState>
    </Card>
  );
}

/**
 * Gets a loaded sender, so nothing here deals with loading or failure to load. The one state it
 * keeps is whether the request dialog is open.
 */
function TextNumber({ brandId, brandName, sender }: Props & { sender: SmsSender }) {
  const { t } = useTranslation("messaging", { keyPrefix: "sms" });
  const format = useFormat();
  const product = useClientName();
  const isKsStaff = useIsKsStaff();
  const mayManage = useMay("brand.manage");
  const { prices, countryName } = useSenderWords(sender);
  const [isAsking, setAsking] = useState(false);
  const { status, phoneNumber: number } = sender;
  const isActive = status === "active";

  // Shared by all three writes, and set to the brand's messaging path instead of the narrower
  // sender path.
  const refreshes = { path: messagingPath(brandId) };
  const request = useWrite({
    write: (values: TextNumberRequest, attempt) => apiClient.post(senderPath(brandId), toSnakeCase(values), attempt),
    refreshes,
    success: t("requested"),
  });
  // One write serves two steps, and the status at hand decides which. An active number posts to
  // "approve-marketing", any other to "mark-registered". The button labels below rely on the same
  // split, so a new status that offers this write needs its own choice of path.
  const approve = useWrite({
    write: (_: void, attempt) =>
      apiClient.post(senderPath(brandId, isActive ? "approve-marketing" : "mark-registered"), {}, attempt),
    refreshes,
    success: t("approvedForMarketing"),
  });
  // Deletes the sender, whether that means giving up an active number, cancelling a request or
  // clearing a failed one. Without a phone number there is nothing to lose, so it asks for no
  // confirmation and has no success text. With one, isActive picks between the wording for giving
  // up and for cancelling.
  const release = useWrite({
    write: () => apiClient.delete(senderPath(brandId)),
    refreshes,
    success: number && t(isActive ? "released" : "cancelled"),
    confirm: number
      ? {
          title: t(isActive ? "releaseTitle" : "cancelTitle"),
          message: t(isActive ? "releaseMessage" : "cancelMessage"),
          confirmLabel: t(isActive ? "release" : "cancelRequest"),
          cancelLabel: t("keepNumber"),
          tone: "danger",
        }
      : undefined,
  });

  // For writes that take no input, since start is called without a value. The request is not among
  // them, as its values come from the dialog.
  const button = (label: string, write: Write<void, unknown>, variant: ButtonProps["variant"] = "tertiary") => (
    <Button data-confirms variant={variant} isLoading={write.isPending} onClick={() => write.start()}>
      {label}
    </Button>
  );
  // Takes up to two nodes and drops any further ones. A condition that came out false may be
  // passed, as React renders nothing for it. Without the "brand.manage" right, the buttons give
  // way to one sentence, and that holds for staff too.
  const actions = (...[first, second]: ReactNode[]) =>
    mayManage ? (
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {first}
        {second}
      </div>
    ) : (
      <p className="tw:text-sm tw:text-ink-soft">{t("adminsOnly")}</p>
    );

  // Every entry is built on each render, though one is shown. So each must cope with a sender in
  // another status: the country may be empty here, and activatedAt is checked before it is
  // formatted. The keys must cover each value that status can take, or the lookup below gives
  // nothing.
  const states = {
    none: (
      <>
        <p>{sentences(t("marketingNeedsNumber"), t("pricing", prices))}</p>
        {actions(<Button onClick={() => setAsking(true)}>{t("getNumber")}</Button>)}
      </>
    ),
    provisioning: <Callout iconName="info">{t("settingUp", { country: countryName(sender.country) })}</Callout>,
    pending_registration: (
      <>
        <Callout iconName="info">{t("pendingRegistration", { number })}</Callout>
        {actions(isKsStaff && button(t("markRegistered"), approve), button(t("cancelRequest"), release))}
      </>
    ),
    active: (
      <>
        <div>
          <p className="tw:font-semibold">{t("activeNumber", { number })}</p>
          <p className="tw:text-ink-soft">
            {sentences(
              t("managedByKestrune"),
              sender.activatedAt && t("activeSince", { date: format.day(sender.activatedAt), ...prices }),
            )}
          </p>
        </div>
        {!sender.marketingApproved && <Callout iconName="warning">{t("handSetNeedsApproval", { product })}</Callout>}
        {actions(
          isKsStaff && !sender.marketingApproved && button(t("approveForMarketing"), approve),
          button(t("release"), release, "secondary"),
        )}
      </>
    ),
    failed: (
      <>
        <Callout iconName="error-circle">{t("failed")}</Callout>
        {actions(button(t("clearAndRetry"), release))}
      </>
    ),
  };

  // The sentence about service texts is left out in one case: an active number for which they are
  // not available. The release dialog has to stay in this tree, outside the status views, for the
  // confirmation to appear.
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {(sender.serviceTextsAvailable || !isActive) && (
        <p className="tw:text-ink-soft">
          {t(sender.serviceTextsAvailable ? "serviceTexts" : "serviceTextsUnavailable")}
        </p>
      )}
      <div aria-live="polite" className="tw:flex tw:flex-col tw:gap-3">
        {states[status]}
      </div>
      {isAsking && (
        <TextNumberRequestDialog {...{ sender, brandName }} onSubmit={request} onClose={() => setAsking(false)} />
      )}
      {release.dialog}
    </div>
  );
}
