/*
 * Lets a brand look for a venue and hands the chosen one to its parent through onPick. What is
 * typed is trimmed, held back by a delay and used as a search term only once it is long enough;
 * until then the same query runs with an empty term and its rows are presented as suggestions. One
 * list thus serves both suggestions and results, with the term deciding the wording around it.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { FormControl } from "@/kit/form/FormControl";
import { useFirstFocus } from "@/kit/form/TextField";
import { Input } from "@/kit/inputs/Input";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { venueClaimWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { candidatesQuery, MIN_SEARCH_LENGTH, SEARCH_DELAY, type ClaimCandidate } from "./venue-claims";

/** The first step of a claim. */
export function VenuePicker({ brandId, onPick }: { brandId: string; onPick: (venue: ClaimCandidate) => void }) {
  const { t } = useTranslation("venuePages", { keyPrefix: "claim.pick" });
  const [typed, setTyped] = useState("");
  const search = useFirstFocus<HTMLInputElement>(true);
  // Trimmed before the delay, so adding a space at the end doesn't lead to a new search.
  const settledTerm = useDebouncedValue(typed.trim(), SEARCH_DELAY);
  // A term that is too short counts as none, which brings back the suggestions instead of
  // searching for a fragment.
  const term = settledTerm.length >= MIN_SEARCH_LENGTH ? settledTerm : "";
  // Measured on the live input rather than the delayed one, so the hint comes and goes with the
  // keystrokes. Spaces alone count as nothing typed and bring no hint.
  const termTooShort = !!typed.trim() && typed.trim().length < MIN_SEARCH_LENGTH;
  // The rows of the previous term stay in place while the next ones load, so the list doesn't
  // collapse between searches; aria-busy below marks that time. The option stands after the spread
  // so that it wins over one from the query.
  const candidates = useQuery({ ...candidatesQuery(brandId, term), placeholderData: keepPreviousData });
  const nothing = term ? "noResults" : "noSuggestions";
  const { anchors } = venueClaimWalkthrough;
  useWalkthrough(venueClaimWalkthrough, { enabled: !!candidates.data });

  // A venue with a blockedReason shows that reason in place of its city and domain and gets no
  // button, so onPick is called only with venues that can be chosen. A missing city or domain is
  // filtered out, which avoids a dangling separator.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <FormControl
        label={t("searchLabel")}
        htmlFor="venue-search"
        hint={termTooShort && t("searchHint")}
        data-walkthrough={anchors.search}
      >
        <Input
          ref={search}
          id="venue-search"
          autoComplete="off"
          placeholder={t("searchPlaceholder")}
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
        />
      </FormControl>
      <div aria-busy={candidates.isFetching} data-walkthrough={anchors.suggested}>
        <LoadState
          of={candidates}
          failedTitle={t("loadFailed")}
          empty={<EmptyState title={t(`${nothing}.title`)} description={t(`${nothing}.message`)} />}
        >
          {(venues) => (
            <>
              <p className="tw:text-sm tw:text-ink-soft">{term ? t("resultsTitle", { term }) : t("suggestedHint")}</p>
              <ul className="tw:divide-y tw:divide-line">
                {venues.map((venue) => (
                  <li
                    key={venue.id}
                    aria-label={venue.name}
                    className="tw:flex tw:items-center tw:justify-between tw:gap-4 tw:py-2.5"
                  >
                    <div className="tw:min-w-0 tw:wrap-anywhere">
                      <p className="tw:font-medium">{venue.name}</p>
                      <p className="tw:text-sm tw:text-ink-soft">
                        {venue.blockedReason
                          ? t(`blocked.${venue.blockedReason}`)
                          : [venue.city, venue.domain].filter(Boolean).join(" · ")}
                      </p>
                    </div>
                    {!venue.blockedReason && (
                      <Button variant="tertiary" size="sm" className="tw:shrink-0" onClick={() => onPick(venue)}>
                        {t("choose")}
                      </Button>
                    )}
                  </li>
                ))}
              </ul>
            </>
          )}
        </LoadState>
      </div>
      <p className="tw:text-sm tw:text-ink-soft">{t("proofNote")}</p>
    </div>
  );
}
