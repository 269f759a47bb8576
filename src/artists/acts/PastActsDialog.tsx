/*
 * Searches earlier bookings and passes the chosen act's details to the caller. The submitted
 * search is held in state and drives usePastActs, which supplies the acts found so far, whether
 * the result is partial, and how many are left to search. Choosing an act only reports it: closing
 * is up to the caller.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RowCard } from "@/kit/layout/RowCard";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import type { ArtistBooking } from "../artists";
import { lastingDetails, usePastActs, type PastAct } from "./past-acts";
import { TalentSearchForm, type TalentSearch } from "./TalentSearchForm";

interface PastActsDialogProps {
  /**
   * Partial, since the caller gets what lastingDetails picks from the past booking and merges it
   * into its own values.
   */
  onChoose: (details: Partial<ArtistBooking>) => void;
  onClose: () => void;
}

/** Finds an act that the brand has booked before, so that nobody types its details again. */
export function PastActsDialog({ onChoose, onClose }: PastActsDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.past" });
  const format = useFormat();
  // Undefined until the first search, which keeps both the empty state and the button for more
  // away while nothing has been asked.
  const [search, setSearch] = useState<TalentSearch>();
  const { acts, isSearching, isPartial, retry, more, searchMore } = usePastActs(search);
  // Off while a search runs, so the count of what is left is not offered before it has settled.
  const hasMore = !!search && !isSearching && more > 0;

  function lastTime({ artist, event, timesBooked }: PastAct): string {
    const { performanceFeeAmount, performanceFeeCurrency } = artist;
    // A fee of 0 stays 0 here, which the filter below drops, so no zero amount is shown.
    const fee = performanceFeeAmount && decimalToMinor(performanceFeeAmount, performanceFeeCurrency);
    // Up to three parts joined by dots. An act booked once with no fee shows just the event and
    // its date, and one booked three times adds its fee and the count.
    return [
      t("last", { event: event.displayName, date: format.venueDay(event.startDate) }),
      fee && format.money(fee, performanceFeeCurrency),
      timesBooked > 1 && t("times", { count: timesBooked }),
    ]
      .filter(Boolean)
      .join(" · ");
  }

  // The empty state waits until a search has finished with no acts and nothing more to look
  // through. If there is more, the button appears in its place, because an act may still turn up.
  return (
    <BaseModal isOpen size="sm" title={t("title")} onClose={onClose}>
      <div className="tw:flex tw:flex-col tw:gap-4">
        <TalentSearchForm onSearch={setSearch} />
        {isPartial && (
          <Callout iconName="warning">
            {t("partial")}
            <Button size="xs" variant="tertiary" onClick={retry}>
              {t("retry")}
            </Button>
          </Callout>
        )}
        {acts.map((act) => (
          <RowCard key={act.artist.id} title={act.artist.name} onOpen={() => onChoose(lastingDetails(act.artist))}>
            {lastTime(act)}
          </RowCard>
        ))}
        {isSearching && <LoadingPanel />}
        <ShowMoreButton
          of={{ hasMore, isLoadingMore: isSearching, showMore: searchMore }}
          label={t("more", { count: more })}
        />
        {search && !isSearching && !acts.length && !hasMore && (
          <EmptyState title={t("none")} description={t("noneHint")} />
        )}
      </div>
    </BaseModal>
  );
}
