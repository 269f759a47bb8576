/*
 * Shows one event's sign-off in a drawer: its state and dates, the form that changes it, and its
 * history. The drawer reads the record by path and hands it down to the parts once it is there.
 * The form saves to the same path and puts the answer in the cache under the same key, so the
 * state and the history here follow a save without a callback.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { recordQuery } from "@/kernel/cache/queries";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { parseUtc } from "@/kit/values/parse-utc";
import { eventSignOffWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { PayoutHistory, ReadyAmountsList } from "./statement-blocks";
import { eventNameOf } from "./statement-records";
import { PayoutRecordState } from "./PayoutRecordState";
import { EventSignOff } from "./sign-offs";
import { SignOffForm } from "./SignOffForm";

/** An event's sign-off, at its path below the brand or below the event itself. */
export function SignOffDrawer({ path, onClose }: { path: string; onClose: () => void }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "signOff" });
  const { t: tAll } = useTranslation("promoterCommission");
  // With a stale time of zero, each opening reads the record again even if a cached copy can be
  // shown at once. The form sends the version it finds here, so an old copy would make conflicts
  // more likely.
  const query = useQuery({ ...recordQuery({ path, of: EventSignOff }), staleTime: 0 });
  // The steps point at elements that are rendered only with the record, so the walkthrough has to
  // wait for the data.
  useWalkthrough(eventSignOffWalkthrough, { enabled: !!query.data });
  return (
    <Drawer
      open
      title={t("title")}
      onClose={onClose}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
    >
      <PayoutRecordState of={query} failedTitle={t("loadFailed")}>
        {(signOff) => (
          <>
            <SignOffStateView signOff={signOff} />
            <div data-walkthrough="commission-sign-off-action">
              <SignOffForm path={path} signOff={signOff} />
            </div>
            <Part title={tAll("statements.history.title")} data-walkthrough="commission-sign-off-history">
              <PayoutHistory
                history={signOff.history.map((entry) => ({ ...entry, title: t(`state.${entry.toState}`) }))}
                emptyText={t("historyEmpty")}
              />
            </Part>
          </>
        )}
      </PayoutRecordState>
    </Drawer>
  );
}

/**
 * Needs just the state, so a caller does not have to hold a full record. Any state other than
 * `signed_off` gets the neutral colour, but each state needs its own text under `signOff.state`.
 */
export function SignOffBadge({ state }: Pick<EventSignOff, "state">) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "signOff.state" });
  return <Badge text={t(state)} variant={state === "signed_off" ? "success" : "silver"} />;
}

function SignOffStateView({ signOff }: { signOff: EventSignOff }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "signOff" });
  const format = useFormat();
  const { state, endsAt, signedOffAt, signedOffBy, warnings } = signOff;
  // Passing the function itself makes React call it once, on mount. The time then stays fixed, so
  // re-renders cannot switch the wording between "ends" and "ended" while the drawer is open.
  const [now] = useState(Date.now);
  // Without a name, the text that gives only the date is used.
  const name = signedOffBy?.name;
  // Entries that do not apply are falsy and are filtered out before joining, so no stray separator
  // is left. An event that is over and was signed off by a named person gives two facts; an open
  // one that has no end date gives none.
  const facts = [
    endsAt && t(parseUtc(endsAt).getTime() < now ? "endedOn" : "endsOn", { date: format.day(endsAt) }),
    state === "signed_off" && signedOffAt && t(name ? "markedBy" : "markedOn", { name, date: format.day(signedOffAt) }),
  ];
  // A warning code other than `event_not_ended` gets the general text, so a code that is new to
  // this view still shows something readable.
  return (
    <div data-walkthrough="commission-sign-off-state" className="tw:flex tw:flex-col tw:gap-3">
      <div>
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
          <h3 className="tw:text-lg tw:font-semibold">{eventNameOf(signOff)}</h3>
          <SignOffBadge state={state} />
        </div>
        <p className="tw:mt-1 tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</p>
      </div>
      {signOff.eventMovedToOtherBrand && <Callout>{t("movedEvent")}</Callout>}
      {warnings.length > 0 && (
        <Callout iconName="warning">
          {warnings.map((warning) => (
            <p key={warning}>{t(warning === "event_not_ended" ? "warnings.event_not_ended" : "warnings.other")}</p>
          ))}
        </Callout>
      )}
      <DefinitionList className="tw:grid-cols-1 tw:rounded-card tw:bg-sunken tw:p-4">
        <DefinitionItem label={t("ready")}>
          <strong className="tw:font-semibold">
            <ReadyAmountsList amounts={signOff.ready} emptyText={t("readyNone")} />
          </strong>
        </DefinitionItem>
      </DefinitionList>
    </div>
  );
}
