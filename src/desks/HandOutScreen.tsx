/*
 * Runs a desk that hands passes over: a scan or typed search selects one card, the card decides
 * which action is offered, and the answer to a write becomes the banner. Single hand-overs go
 * through the offline queue, so they end either with a fresh card or with only a kept request key.
 * Group hand-overs and undoing go straight to the transport. The lookup holds the typed text and
 * the selected card, while the outcome lives here and the lookup gets a callback that empties it.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { newRequestKey } from "@/kernel/api/request-key";
import { useWrite } from "@/kernel/form/useWrite";
import { useFetchedAhead, whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { laterDialog } from "@/portals/later-dialog";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { DeskOutcomeBanner, type DeskOutcome } from "./passes/DeskOutcomeBanner";
import { DeskLookupList } from "./passes/DeskLookupList";
import type { GroupHandOverInput, HandOverInput } from "./passes/HandOverForm";
import { PassCard } from "./passes/PassCard";
import { useDeskLookup } from "./passes/useDeskLookup";
import { handOutVerdict, itemsToCheck, stopsHandOver } from "./passes/verdict";
import { DeskOfflinePanel } from "./transport/DeskOfflinePanel";
import { passSearches, type DeskPassCard } from "./transport/desk-transport";
import { ScanField } from "@/kit/inputs/ScanField";
import { useDeskOfflineQueue } from "./transport/useDeskOfflineQueue";
import { useDeskTransport } from "./transport/useDeskTransport";
import { useKeepScan } from "./transport/useKeepScan";

const ReasonDialog = laterDialog(async () => (await import("@/kernel/form/ReasonDialog")).ReasonDialog);
const HandOverForm = whenWanted(async () => (await import("./passes/HandOverForm")).HandOverForm);

/** The desk where people at work collect their passes. Without an event it works through the link around it. */
export function HandOutScreen({ eventId }: { eventId?: string }) {
  const { t } = useTranslation("eventDesk");
  const transport = useDeskTransport(eventId);
  const queue = useDeskOfflineQueue(eventId, "hand_out");
  const [outcome, setOutcome] = useState<DeskOutcome>();
  const [isUndoing, setUndoing] = useState(false);
  useFetchedAhead(HandOverForm);
  /** Scanned twice, a pass is still handed over once. */
  const keyOfKept = (scanned: string) => queue.waiting.find(({ code }) => code === scanned)?.request_key;
  const lookup = useDeskLookup(eventId, "hand_out", () => setOutcome(undefined), {
    offline: !queue.online,
    // A code takes over the request key of a waiting entry with the same code and gets a new key
    // only if there is none. A typed name identifies no pass, so it is not queued and only brings
    // up a message. keepScan is declared further down, which works because this runs after the
    // render; a call during the render would hit the uninitialised const.
    onOffline: (text, isCode) =>
      isCode
        ? keepScan.start({ code: text, scan: keyOfKept(text) ?? newRequestKey() })
        : setOutcome({ tone: "info", title: t("offline.nameTitle"), message: t("offline.nameBody") }),
  });
  const { selected: card } = lookup;
  const refreshes = { path: passSearches(transport) };
  const failure = (cause: unknown) => describeSectionFailure("eventDesk", cause);

  const keepScan = useKeepScan(queue, "hand_over", setOutcome);

  const handOver = useWrite({
    async write({ card: { id, version, personName }, collector, reason }: HandOverInput, { key }) {
      // The collector and the reason are spread in only when filled, so an empty one leaves its
      // field out of the action instead of sending a blank.
      const action = {
        request_key: key,
        action: "hand_over" as const,
        pass_id: id,
        expected_version: version,
        label: personName,
        ...(collector && { collected_by_name: collector }),
        ...(reason && { override_reason: reason }),
      };
      // The key travels back with the card because onSuccess needs it as keptKey when no card came
      // back.
      return { now: await lookup.showingRefused(queue.act(action)), key };
    },
    onSuccess({ now, key }, { card: { id, personName: name } }) {
      // Another pass may have been selected while the write ran. Its card, banner and focus must
      // not be replaced by this late answer.
      if (lookup.selectedId() !== id) return;
      if (now) {
        // Without hand-over details the message falls back to the holder's wording. With toHolder
        // false and toName "Ana", it names Ana as the collector instead.
        const { toHolder = true, toName = "" } = now.handedOver ?? {};
        const message = t(`result.${toHolder ? "handedOverHolder" : "handedOverCollector"}`, {
          name,
          collector: toName,
        });
        lookup.updateSelected(now);
        setOutcome({ tone: "success", title: t("result.handedOver"), message });
      } else {
        // Clear first, then set the outcome: the lookup holds a callback that empties the outcome,
        // so a banner set earlier could be lost.
        lookup.clear();
        setOutcome({
          tone: "info",
          title: t("offline.saved"),
          message: t("offline.savedBody", { name }),
          keptKey: key,
        });
      }
      lookup.focus();
    },
    refreshes,
    failure,
  });

  const handOverGroup = useWrite({
    write: ({ passIds, collector }: GroupHandOverInput, { key }) =>
      transport.groupHandOver({ request_key: key, pass_ids: passIds, collected_by_name: collector }),
    // With 5 passes of which 2 are skipped, the title counts 3, the message counts 2 and the tone
    // is a warning. With none skipped the message is false and the tone is success.
    onSuccess({ handedOver, skipped }, { collector }) {
      lookup.setTyped("");
      lookup.clear();
      setOutcome({
        tone: skipped.length ? "warning" : "success",
        title: t("result.groupHandedOver", { count: handedOver.length, collector }),
        message: skipped.length > 0 && t("result.groupSkipped", { count: skipped.length }),
      });
      lookup.focus();
    },
    refreshes,
    failure,
  });

  const undo = useWrite({
    write: ({ of, reason }: { of: DeskPassCard; reason: string }, { key }) =>
      lookup.showingRefused(transport.undoHandOver(of, { request_key: key, reason })),
    // Emptying the outcome leaves the banner with the verdict on the updated card, which is no
    // longer covered by the old success message.
    onSuccess(now) {
      lookup.updateSelected(now);
      setOutcome(undefined);
    },
    refreshes,
    failure,
  });

  // A selected card offers one thing at a time. A pass already handed over gets the undo button; a
  // blocker that stops the hand-over leaves nothing; items to check without the right to override
  // give a sentence; otherwise the form appears. The order matters, since the form must not be
  // reached past a stopping blocker.
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      <ScanField
        ref={lookup.inputRef}
        label={t("passDesk.field")}
        value={lookup.typed}
        onChange={lookup.setTyped}
        onEnter={(text) => void lookup.onEnter(text)}
      />
      <DeskOfflinePanel queue={queue} />
      <DeskLookupList lookup={lookup} onHandOverGroup={handOverGroup} />
      <DeskOutcomeBanner
        outcome={lookup.searching ? undefined : outcome}
        verdict={card && handOutVerdict(card)}
        queue={queue}
        onTakenBack={() => setOutcome(undefined)}
      />
      {card && (
        <PassCard
          key={card.id}
          kind="hand_out"
          eventId={eventId}
          card={card}
          onChange={lookup.updateSelected}
          onSettled={lookup.focus}
        >
          {card.handedOver ? (
            <Button variant="tertiary" fitContent onClick={() => setUndoing(true)}>
              {t("undoHandOver.button")}
            </Button>
          ) : (
            !card.blockers.some(stopsHandOver) &&
            (itemsToCheck(card).length > 0 && !transport.canOverride ? (
              <p className="tw:font-medium">{t("errors.codes.override_not_allowed")}</p>
            ) : (
              <HandOverForm card={card} onSubmit={handOver} />
            ))
          )}
        </PassCard>
      )}
      <ReasonDialog
        isOpen={isUndoing}
        title={t("undoHandOver.title")}
        label={t("undoHandOver.reason")}
        confirmLabel={t("undoHandOver.confirm")}
        onClose={() => setUndoing(false)}
        onConfirm={async (reason) => card && undo({ of: card, reason })}
      />
    </div>
  );
}
