/*
 * Shows the proposed placements of traders on pitches, lets an editor untick some of them, and
 * approves, rejects or renews the plan. The set of unticked traders belongs to the parent: the
 * panel reads it to work out what to approve and hands back a new set on each toggle. Approval
 * sends the plan with the ticked placements, and its result becomes the local outcome, shown at
 * the top until it is dismissed or a new plan is asked for. The traders missing from a plan and
 * those skipped on approval are listed by one shared component.
 */
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { sitePlanWalkthrough } from "@/kit/walkthrough/definitions/site";
import {
  useSiteMapActions,
  type PitchPlan,
  type PlanOutcome,
  type SitePlanCheck,
  type SitePlanRule,
} from "./site-plan";
import { describeSitePlanReason, type SitePlanLabelContext } from "./site-plan-texts";

interface PitchPlanPanelProps {
  eventId: string;
  /**
   * A null or undefined plan is treated alike: no placements, no approve or reject button, and the
   * request button offers a first plan instead of another one.
   */
  plan: PitchPlan | null | undefined;
  check: SitePlanCheck | undefined;
  rules: readonly SitePlanRule[];
  /** The areas that hold pitches. */
  zones: { id: string; name: string }[];
  context: SitePlanLabelContext;
  canEdit: boolean;
  /** The ids of the traders who are not to be placed. */
  leftOut: ReadonlySet<string>;
  /**
   * Receives the complete new set, not the one trader that changed, so the parent can store it as
   * it is.
   */
  onLeaveOut: (leftOut: ReadonlySet<string>) => void;
}

/** Orin's plan for those who have no pitch yet, and what became of the last one. */
export function PitchPlanPanel(props: PitchPlanPanelProps) {
  const { eventId, plan, check, rules, zones, context, canEdit, leftOut, onLeaveOut } = props;
  const { t, places } = context;
  const { makePlan, approvePlan, rejectPlan } = useSiteMapActions(eventId);
  // Stays empty until an area is picked, and the select then shows its placeholder for all areas.
  // The select appears when there is more than one area and something to plan.
  const [zoneIds, setZoneIds] = useState<string[]>([]);
  // Filled when an approval resolves. A rejected approval is caught by an empty handler and leaves
  // this value as it was. The aria-live wrapper around the notice is rendered even without an
  // outcome, because screen readers announce changes inside a live region that is already on the
  // page.
  const [outcome, setOutcome] = useState<PlanOutcome>();
  const placements = plan?.proposal.payload.placements ?? [];
  // What an approval would send, and the count on its button. With placements for traders a, b and
  // c and leftOut holding b, chosen has a and c; with all three left out it is empty and the
  // button is disabled.
  const chosen = placements.filter(({ salesVendorId }) => !leftOut.has(salesVendorId));
  // One flag for the three actions, so that a plan can't be rejected or replaced from here while
  // its approval is still running.
  const isBusy = approvePlan.isPending || rejectPlan.isPending || makePlan.isPending;
  // A new plan needs both traders without a pitch and pitches to put them on. Three unplaced
  // traders with 0 free pitches give false, and so does a check that hasn't arrived yet.
  const hasWork = !!check?.unplaced.length && check.freePitches > 0;
  // A failed proposal hides its placements and its list of unplaced traders, even if it carries
  // some. The warning about it gives way to an outcome while there is one.
  const hasFailed = plan?.proposal.status === "failed";
  const zoneOptions = zones.map(({ id, name }) => ({ value: id, label: name }));

  function toggle(traderId: string): void {
    // Works on a copy, because leftOut is the parent's read-only set and a changed reference is
    // what lets React see the update. Set.delete returns true if the id was there, so one call
    // both tests and removes: from {a}, toggling a gives {} and toggling b gives {a, b}.
    const next = new Set(leftOut);
    if (!next.delete(traderId)) next.add(traderId);
    onLeaveOut(next);
  }

  return (
    <Card title={t("plan.title")} subtitle={t("plan.hint")} data-walkthrough={sitePlanWalkthrough.anchors.plan}>
      <div className="tw:flex tw:flex-col tw:gap-3">
        <div aria-live="polite" className="tw:empty:hidden">
          {outcome && <OutcomeNotice outcome={outcome} context={context} onDismiss={() => setOutcome(undefined)} />}
        </div>
        {hasFailed && !outcome && <Callout iconName="warning">{t("plan.lastFailed")}</Callout>}
        {plan && !hasFailed && placements.length > 0 && (
          <ul aria-label={t("plan.listLabel")} className="tw:divide-y tw:divide-line">
            {placements.map(({ salesVendorId, mapItemId, reasons }) => {
              // Names come from the plan's own lookup by trader id; an id without an entry gets a
              // general wording instead of a blank.
              const name = plan.traders[salesVendorId] ?? t("check.aTrader");
              return (
                <li key={salesVendorId} className="tw:flex tw:gap-3 tw:py-2.5">
                  {canEdit && (
                    <TwCheckbox
                      aria-label={t("plan.keep", { name })}
                      checked={!leftOut.has(salesVendorId)}
                      onChange={() => toggle(salesVendorId)}
                    />
                  )}
                  <div className="tw:min-w-0">
                    <p className="tw:font-medium">
                      {t("plan.placement", { name, pitch: places[mapItemId] ?? t("rules.unknownPlace") })}
                    </p>
                    <ul className="tw:text-sm tw:text-ink-soft">
                      {reasons.map((reason, place) => (
                        <li key={place}>{describeSitePlanReason(reason, rules, context)}</li>
                      ))}
                    </ul>
                  </div>
                </li>
              );
            })}
          </ul>
        )}
        {plan && !hasFailed && plan.notPlaced.length > 0 && (
          <LeftOutList
            title={placements.length ? t("plan.notPlacedTitle", { count: plan.notPlaced.length }) : t("plan.noPlan")}
            of="notPlaced"
            entries={plan.notPlaced}
            names={plan.traders}
            context={context}
          />
        )}
        {canEdit && (
          <>
            {check && !hasWork && !placements.length && <p className="tw:text-ink-soft">{t("plan.nothingToDo")}</p>}
            {zones.length > 1 && hasWork && (
              <Select
                isMulti
                label={t("plan.zones")}
                placeholder={t("plan.allZones")}
                options={zoneOptions}
                value={zoneOptions.filter(({ value }) => zoneIds.includes(value))}
                onChange={(options) => setZoneIds(options.map(({ value }) => value))}
              />
            )}
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              {plan && !hasFailed && placements.length > 0 && (
                <>
                  <Button
                    data-confirms
                    disabled={!chosen.length || isBusy}
                    isLoading={approvePlan.isPending}
                    onClick={() => void approvePlan({ plan, placements: chosen }).then(setOutcome, () => {})}
                  >
                    {t("plan.approve", { count: chosen.length })}
                  </Button>
                  <Button variant="tertiary" data-confirms disabled={isBusy} onClick={() => rejectPlan.start(plan)}>
                    {t("plan.notNow")}
                  </Button>
                </>
              )}
              {hasWork && (
                <Button
                  variant={placements.length ? "ghost" : "tertiary"}
                  data-confirms
                  startIcon={<Icon name="sparkle" />}
                  disabled={isBusy}
                  isLoading={makePlan.isPending}
                  onClick={() => {
                    // Clears the result of the previous approval before the new request starts, so
                    // it isn't read as the result of the plan to come.
                    setOutcome(undefined);
                    makePlan.start({ zoneIds });
                  }}
                >
                  {t(plan ? "plan.again" : "plan.make")}
                </Button>
              )}
            </div>
          </>
        )}
      </div>
    </Card>
  );
}

interface OutcomeNoticeProps {
  outcome: PlanOutcome;
  context: SitePlanLabelContext;
  onDismiss: () => void;
}

/**
 * Words the result from two numbers. With 3 placed and 1 skipped it shows the warning icon, the
 * text for a partial success and the list of those skipped; with 3 placed and 0 skipped, the tick
 * and the plain success text. With 0 placed the text is that of a failure, whatever was skipped.
 */
function OutcomeNotice({ outcome: { placed, skipped, traders }, context, onDismiss }: OutcomeNoticeProps) {
  const { t, format } = context;
  // The count stays a raw number because i18next picks the plural form from it, while skipped is
  // only inserted into the text and can be formatted beforehand.
  const values = { count: placed, skipped: format.number(skipped.length) };
  return (
    <Callout iconName={skipped.length ? "warning" : "tick-circle"} onDismiss={onDismiss}>
      <span>{placed ? t(skipped.length ? "plan.placedSome" : "plan.placed", values) : t("plan.failed")}</span>
      {skipped.length > 0 && (
        <LeftOutList
          title={t("plan.skippedTitle", { count: skipped.length })}
          of="skipped"
          entries={skipped}
          names={traders}
          context={context}
        />
      )}
    </Callout>
  );
}

interface LeftOutListProps {
  title: string;
  /** Where the reasons' texts are. */
  of: "notPlaced" | "skipped";
  /**
   * Typed after the skipped entries of an outcome, but the unplaced traders of a plan are passed
   * in too; the list needs just a trader id and a reason code from either.
   */
  entries: PlanOutcome["skipped"];
  names: Record<string, string>;
  context: SitePlanLabelContext;
}

/**
 * The translation call gets two keys and i18next uses the first that exists. For of "skipped" and
 * a code x it tries plan.skipped.x, then plan.skipped.other, so a code without a text of its own
 * still gives a readable line.
 */
const LeftOutList = ({ title, of, entries, names, context: { t } }: LeftOutListProps) => (
  <div>
    <p className="tw:font-medium">{title}</p>
    <ul className="tw:list-disc tw:pl-5">
      {entries.map(({ salesVendorId, code }) => (
        <li key={salesVendorId}>
          {t([`plan.${of}.${code}`, `plan.${of}.other`], { name: names[salesVendorId] ?? t("check.aTrader") })}
        </li>
      ))}
    </ul>
  </div>
);
