/*
 * Shows a desk's staff what became of actions done without a connection. `DeskOfflinePanel`
 * renders the queue it is given and calls back into it to send, clear or dismiss. `LeftUnsent` has
 * no such queue and reads the kept actions by the link's token instead. Both pass their records to
 * `NotRecorded`, which words each one and hands back its `request_key` when it is dismissed.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { useAskOnReload } from "@/kit/form/useAskOnReload";
import { Callout } from "@/kit/status/Callout";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { linkDoor } from "./desk-door";
import { deskQueueStore, type DeskQueueRecord } from "./desk-queue";
import { keptActionsQuery, type DeskOfflineQueue } from "./useDeskOfflineQueue";

interface NotRecordedProps {
  /**
   * Not refused ones alone: `LeftUnsent` doesn't filter by state, so records that still wait can
   * stand here too.
   */
  actions: DeskQueueRecord[];
  onDismiss: (key: string) => void;
}

function NotRecorded({ actions, onDismiss }: NotRecordedProps) {
  const { t } = useTranslation("eventDesk");
  // Two cases have a full sentence of their own: no meals left, and a badge handed over that
  // turned out not to be valid. All others are put together from the action and, if refused, the
  // reason.
  function wordsFor({ action, state, refusal, label: name }: DeskQueueRecord): string {
    if (refusal === "no_meals_left") return t("offline.refusals.no_meals_left", { name });
    // They have the badge already.
    if (action === "hand_over" && (refusal === "not_issued" || refusal === "awaiting_approval"))
      return t("offline.refusals.not_valid", { name });
    // i18next takes the first key that it finds, so a code without its own words falls back to the
    // generic ones. A record that still waits gives false, which the filter below drops, leaving
    // the action alone.
    const reason = state === "refused" && t([`errors.codes.${refusal}`, "errors.generic"]);
    return [t(`offline.actions.${action}`, { name }), reason].filter(Boolean).join(" · ");
  }
  return (
    <Callout iconName="error-circle">
      <b className="tw:font-semibold">{t("offline.refusedTitle", { count: actions.length })}</b>
      <ul className="tw:flex tw:w-full tw:flex-col tw:gap-3">
        {actions.map((action) => (
          <li key={action.request_key} className="tw:flex tw:items-start tw:justify-between tw:gap-3">
            <span className="tw:min-w-0">{wordsFor(action)}</span>
            <Button
              variant="tertiary"
              size="sm"
              className="tw:shrink-0"
              aria-label={t("offline.dismissOne", { name: action.label })}
              onClick={() => onDismiss(action.request_key)}
            >
              {t("offline.dismiss")}
            </Button>
          </li>
        ))}
      </ul>
    </Callout>
  );
}

/** How it stands with what the desk has done without a connection; nothing when all is well. */
export function DeskOfflinePanel({ queue }: { queue: DeskOfflineQueue }) {
  const { t } = useTranslation("eventDesk");
  const { online, waiting, refused, sending, sent, failure } = queue;
  // Depends on waiting actions only; refused ones don't hold anybody back.
  useAskOnReload(waiting.length > 0);
  // Needs an empty queue as well as a count: with 2 sent and 1 waiting, the pending badge shows
  // and the tick doesn't.
  const isAllSent = online && !waiting.length && sent > 0;
  // Being offline is enough to keep the panel, even with nothing kept. Online, it stays for
  // waiting or refused actions, or for a success not yet dismissed.
  if (online && !waiting.length && !refused.length && !isAllSent) return null;
  // The failure of a send is shown only while something waits, so an old one doesn't linger over
  // an emptied queue.
  return (
    <div role="status" className="tw:flex tw:flex-col tw:gap-3" data-walkthrough="em-desk-offline">
      {!online && (
        <Callout iconName="warning" role="alert" className="works-offline">
          <b className="tw:font-semibold">{t("offline.title")}</b>
          {t("offline.body")}
        </Callout>
      )}
      {waiting.length > 0 && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
          <RouteLeavingGuard
            recordParams={["desk", "view"]}
            routerWillLeave={() => false}
            header={t("offline.waiting", { count: waiting.length })}
            content={t("offline.body")}
          />
          <Badge variant="pending" text={t("offline.waiting", { count: waiting.length })} />
          <Button
            variant="tertiary"
            size="sm"
            disabled={!online}
            isLoading={sending}
            onClick={() => void queue.send()}
            data-confirms
          >
            {t("offline.sendNow")}
          </Button>
        </div>
      )}
      {waiting.length > 0 && !!failure && (
        <Callout iconName="error-circle" role="alert">
          {describeSectionFailure("eventDesk", failure)}
        </Callout>
      )}
      {isAllSent && (
        <Callout iconName="tick-circle" onDismiss={queue.clearSent} dismissLabel={t("offline.dismiss")}>
          {t("offline.allSent", { count: sent })}
        </Callout>
      )}
      {refused.length > 0 && <NotRecorded actions={refused} onDismiss={(key) => void queue.dismiss(key)} />}
    </div>
  );
}

/** For the page of a desk's link that has ended: what was still to be sent through it. */
export function LeftUnsent({ token }: { token: string }) {
  const { t } = useTranslation("eventDesk");
  // Kept actions are filed under the worker, which for a link is made from the token's digest
  // alone. The token therefore still finds them when the server no longer accepts it.
  const query = keptActionsQuery(linkDoor(token).worker);
  // Empty while the store is being read or if that fails, so nothing is rendered until there are
  // actions to show.
  const { data: actions = [] } = useQuery(query);
  if (!actions.length) return null;
  // The list is read again only after the removal has succeeded; the other way round, the
  // dismissed action could come back into view.
  const dismiss = (key: string) => deskQueueStore.remove(key).then(() => refresh({ queryKey: query.queryKey }));
  return (
    <div className="tw:mt-4 tw:flex tw:flex-col tw:gap-3 tw:text-left">
      <p>{t("offline.leftUnsent")}</p>
      <NotRecorded actions={actions} onDismiss={(key) => void dismiss(key)} />
    </div>
  );
}
