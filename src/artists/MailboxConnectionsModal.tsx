/*
 * Shows in a dialog how a brand's mailboxes are connected, in one of two readings of the same
 * query. `mode` picks the texts, the icon and the section to go on to, while `Connections` loads
 * the list and draws either a row for each mailbox or one notice about calendars. The frame of the
 * dialog is there at once; loading, failure and emptiness show only inside its body.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { comma } from "@/kit/values/sentences";
import { connectionsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { describeEventManagementFailure } from "@/workspace/describe-failure";
import { useWorkspace } from "@/workspace/useWorkspace";
import {
  connectionStatus,
  hasCalendar,
  knownProvider,
  mailboxConnectionsQuery,
  mailboxName,
  type MailboxConnection,
} from "./mail/mailbox-connections";

interface MailboxConnectionsModalProps {
  /** What it is asked for: whose email Orin reads, or whose calls her notetaker joins. */
  mode: "mailbox" | "notetaker";
  onClose: () => void;
  onOpenInbox?: () => void;
  onOpenMeetings?: () => void;
}

const { anchors } = connectionsWalkthrough;

/** Which mailboxes and calendars of the brand Orin has. */
export function MailboxConnectionsModal({ mode, onClose, onOpenInbox, onOpenMeetings }: MailboxConnectionsModalProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "connections" });
  const { brandId } = useWorkspace();
  useWalkthrough(connectionsWalkthrough);
  // Target and label are picked as a pair, so they can't belong to different modes. If the
  // matching callback is left out, so is the button: in "notetaker" mode, `onOpenInbox` alone
  // draws none.
  const [openTab, label] = mode === "mailbox" ? [onOpenInbox, t("openInbox")] : [onOpenMeetings, t("openMeetings")];
  return (
    <BaseModal
      isOpen
      destroyOnClose
      title={
        <span className="tw:flex tw:items-center tw:gap-2">
          <Icon name={mode === "mailbox" ? "send" : "microphone-2"} size={18} />
          {t(`${mode}Title`)}
        </span>
      }
      onClose={onClose}
      actions={
        <>
          {openTab && (
            <Button
              variant="tertiary"
              onClick={() => {
                onClose();
                openTab();
              }}
            >
              {label}
            </Button>
          )}
          <Button onClick={onClose}>{t("close")}</Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p data-walkthrough={anchors.context}>{t(`${mode}Explainer`)}</p>
        <div data-walkthrough={anchors.address}>
          <Connections mode={mode} brandId={brandId} />
        </div>
      </div>
    </BaseModal>
  );
}

/**
 * The order of the checks matters: failure, loading, then the mode, and only for "mailbox" the
 * empty list.
 */
function Connections({ mode, brandId }: Pick<MailboxConnectionsModalProps, "mode"> & { brandId: string }) {
  const { t } = useTranslation("eventManagement");
  const { data, isError, error, isFetching, refetch } = useQuery(mailboxConnectionsQuery(brandId));
  // Counts as failed only while there is nothing to show. If a later refetch fails, the query
  // still holds its earlier `data`, and the list stays.
  if (!data && isError)
    return (
      <Callout iconName="error-circle" role="alert">
        {describeEventManagementFailure(error, "load")}
        <Button size="sm" variant="tertiary" isLoading={isFetching} onClick={() => void refetch()}>
          {t("loadState.retry")}
        </Button>
      </Callout>
    );
  // An empty list is truthy and passes this line, so "still loading" and "no mailbox" remain two
  // different messages.
  if (!data) return <LoadingBar size="sm" title={t("connections.loading")} />;
  if (mode === "notetaker") {
    // A mailbox without a name is listed under a general text and not dropped, so each one that
    // has a calendar is mentioned.
    const mailboxes = data.filter(hasCalendar).map((each) => mailboxName(each) ?? t("connections.unnamedMailbox"));
    // Judged by the filtered list: a brand with three mailboxes and no calendar gets the "no
    // calendar" notice here, though `data` isn't empty.
    return mailboxes.length ? (
      <Callout iconName="tick-circle">
        {t("connections.calendarConnected", { mailboxes: mailboxes.join(comma()) })}
      </Callout>
    ) : (
      <Callout>{t("connections.noCalendar")}</Callout>
    );
  }
  if (!data.length) return <Callout>{t("connections.noMailbox")}</Callout>;
  return (
    <RecordList>
      {data.map((connection) => (
        <MailboxConnectionRow key={connection.id} connection={connection} />
      ))}
    </RecordList>
  );
}

function MailboxConnectionRow({ connection }: { connection: MailboxConnection }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "connections" });
  const format = useFormat();
  const { provider, lastSyncedAt } = connection;
  // A provider without a text of its own is shown by the raw value of `provider`.
  const known = knownProvider(connection);
  // Stays empty for a mailbox without `lastSyncedAt`, so no missing time is formatted.
  const checked = lastSyncedAt && t("lastChecked", { time: format.moment(lastSyncedAt) });
  return (
    <RecordRow
      title={mailboxName(connection) ?? t("unnamedMailbox")}
      notes={[known ? t(`provider.${known}`) : provider, checked]}
    >
      <StatusBadge status={connectionStatus(connection)} texts="eventManagement:connections.status" />
    </RecordRow>
  );
}
