/*
 * Lists the passes that match a search at the desk and opens the one that is picked. Where the
 * caller accepts group hand-overs, it also lets several passes of one group be ticked and shows a
 * form for whoever collects them. The ticks are kept as ids and checked anew against the current
 * matches on each render, so the form gets just those passes that are listed and can still go. The
 * search itself, its loading and its matches belong to the `lookup` passed in.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { StatusBanner } from "@/kit/status/StatusBanner";
import type { DeskPassCard } from "../transport/desk-transport";
import type { GroupHandOverInput } from "./HandOverForm";
import type { DeskLookup } from "./useDeskLookup";

/**
 * The form's code is fetched apart from the list, as many searches end without a group hand-over.
 */
const GroupHandOverForm = whenWanted(async () => (await import("./HandOverForm")).GroupHandOverForm);

interface DeskLookupListProps {
  lookup: DeskLookup;
  /** Offers ticks to hand several passes of one group to whoever collects them. */
  onHandOverGroup?: (input: GroupHandOverInput) => Promise<unknown>;
}

/**
 * The organisation steps in where there is no group name, and empty parts are dropped: a role and
 * a pass type alone are joined by a single dot.
 */
const aboutPass = ({ role, groupName, organisation, passTypeName }: DeskPassCard) =>
  [role, groupName || organisation, passTypeName].filter(Boolean).join(" · ");

/**
 * The group form asks for a collector and has no place for a reason, so a pass with any blocker
 * has to be opened and handed over by itself.
 */
const canGoWithGroup = ({ groupName, handedOver, blockers }: DeskPassCard) =>
  !!groupName && !handedOver && !blockers.length;

/** Whoever fits what was typed; nothing while nothing is searched for. */
export function DeskLookupList({ lookup, onHandOverGroup }: DeskLookupListProps) {
  const { t } = useTranslation(["eventDesk", "eventAccreditation"]);
  const [ticked, setTicked] = useState<string[]>([]);
  // The hooks stand above this return, because React needs them called in the same order on every
  // render.
  if (!lookup.searching) return null;
  if (lookup.noMatch)
    return <StatusBanner tone="error" title={t("lookup.noMatch")} message={t("lookup.noMatchBody")} />;

  // Ticks aren't cleared when the matches change, so they are filtered here. With two passes
  // ticked, of which one has since been handed over, one is left in the form.
  const chosen = lookup.matches.filter((card) => ticked.includes(card.id) && canGoWithGroup(card));
  // The first chosen pass, in the order of the list, sets the group. While it is set, boxes of
  // passes from other groups are disabled, so one hand-over never mixes groups.
  const group = chosen[0]?.groupName;
  // A single pass that could go needs no ticks, so the boxes appear from two upwards.
  const isGroup = !!onHandOverGroup && lookup.matches.filter(canGoWithGroup).length > 1;
  return (
    <LoadState
      of={lookup.lookup}
      loading={<LoadingPanel title={t("lookup.loading")} />}
      failedTitle={t("errors.loadTitle")}
    >
      {() => (
        <div className="tw:flex tw:flex-col tw:gap-4">
          <ul className="tw:divide-y tw:divide-line tw:rounded-card tw:border tw:border-line">
            {lookup.matches.map((card) => (
              <li key={card.id} className="tw:flex tw:items-center tw:gap-3 tw:px-4 tw:py-3">
                {isGroup && (
                  <TwCheckbox
                    className="tw:shrink-0"
                    aria-label={t("group.tick", { name: card.personName })}
                    checked={chosen.includes(card)}
                    disabled={!canGoWithGroup(card) || (!!group && card.groupName !== group)}
                    onChange={() =>
                      setTicked(ticked.includes(card.id) ? ticked.filter((id) => id !== card.id) : [...ticked, card.id])
                    }
                  />
                )}
                {/* On a phone, the state stands below the name. */}
                <div className="tw:flex tw:min-w-0 tw:grow tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1">
                  <div className="tw:min-w-32 tw:grow tw:basis-0">
                    <p className="tw:font-medium tw:wrap-anywhere">{card.personName}</p>
                    <p className="tw:text-sm tw:text-ink-soft tw:wrap-anywhere">{aboutPass(card)}</p>
                  </div>
                  {card.handedOver ? (
                    <Badge size="small" text={t("card.handedOverBadge")} />
                  ) : (
                    card.status !== "issued" && <StatusBadge status={card.status} texts="eventAccreditation:statuses" />
                  )}
                </div>
                <Button
                  variant="tertiary"
                  size="sm"
                  className="tw:shrink-0"
                  aria-label={t("lookup.openOne", { name: card.personName })}
                  onClick={() => lookup.pick(card)}
                >
                  {t("actions.open")}
                </Button>
              </li>
            ))}
          </ul>
          {onHandOverGroup && chosen.length > 0 && (
            <GroupHandOverForm
              passIds={chosen.map(({ id }) => id)}
              onSubmit={async (input) => {
                // The ticks are cleared only after this has succeeded. If it fails, the line below
                // isn't reached and the selection stays for another try.
                await onHandOverGroup(input);
                setTicked([]);
              }}
            />
          )}
        </div>
      )}
    </LoadState>
  );
}
