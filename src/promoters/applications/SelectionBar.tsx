/*
 * Offers decisions on the ticked applications, or on the whole list that matches the filters. A
 * button stores the decision and opens its dialog, and the dialog's values come back through
 * submit, which picks one of two writes depending on whether "all" was chosen. When that is done,
 * or when the list turns out to have changed, the selection is cleared.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { showToast } from "@/kit/popups/toast";
import { SelectionFrame } from "@/kit/table/SelectionFrame";
import { useTeamTenant } from "../commission/useTeamTenant";
import type { Decision, PromoterApplication } from "./application";
import { applicationFailureText, parsePromoterApplicationError } from "./application-failures";
import { DecisionDialog } from "./decision-dialogs";
import { MOST_AT_A_TIME, type DecisionValues, type EveryMatch } from "./decisions";
import { useDecide, useDecideEveryMatch } from "./useDecide";

/**
 * Also the order of the buttons, with approve last.
 */
const DECISIONS: Decision[] = ["request_info", "decline", "approve"];

interface SelectionBarProps {
  chosen: PromoterApplication[];
  /** The whole list as it stands, where a decision can cover it. */
  matching?: EveryMatch;
  canApproveForBrand: boolean;
  onClear: () => void;
}

/** Decides on the ticked applications, or on all that match. */
export function SelectionBar({ chosen, matching, canApproveForBrand, onClear }: SelectionBarProps) {
  const { t } = useTranslation("promoterApplications");
  const format = useFormat();
  const tenant = useTeamTenant();
  const decideChosen = useDecide(tenant);
  const decideEveryMatch = useDecideEveryMatch(tenant);
  const [decision, setDecision] = useState<Decision>();
  // The list as it stood when "all" was chosen; ticking or unticking a row takes that choice back.
  const [all, setAll] = useState<EveryMatch & { ticked: number }>();
  // Setting state during render makes React start over with the new state before it draws the
  // children. It can't loop, as an undefined all skips the check. With 25 rows ticked when "all"
  // was chosen, unticking one leaves 24, and the choice falls back to those 24.
  if (all && all.ticked !== chosen.length) setAll(undefined);

  async function submit(values: DecisionValues) {
    // The dialog that calls this exists only while a decision is set, so the assertion holds.
    const wishes = { ...values, decision: decision! };
    try {
      // For all matches, the filter, the time and the expected total of that moment go along
      // instead of the records, so the server can compare them with its list.
      await (all ? decideEveryMatch({ ...wishes, ...all }) : decideChosen({ ...wishes, applications: chosen }));
    } catch (failure) {
      // Sending it again can't help: the reviewer has to see the list first.
      if (parsePromoterApplicationError(failure) !== "list_changed") throw failure;
      claimFailure(failure);
      showToast(applicationFailureText(failure), "warning");
    }
    // Reached after success and after a changed list. Any other failure is thrown on to the dialog
    // before this, so the ticks survive for another try.
    onClear();
  }

  // The limit holds for ticked rows only, and exactly MOST_AT_A_TIME still passes. Deciding on all
  // matches is not bound by it.
  const isTooMany = !all && chosen.length > MOST_AT_A_TIME;
  // The plain number lets the translation choose its plural form, and total is the formatted text
  // to show.
  const counted = (count: number) => ({ count, total: format.number(count) });
  // One ticked application that allows a decision is enough to offer it, even if others don't.
  // Asking for more information is left out once all matches are chosen.
  const offered = DECISIONS.filter(
    (each) => chosen.some(({ decisions }) => decisions.includes(each)) && !(all && each === "request_info"),
  );
  // The button for all matches appears only when the list holds more than what is ticked. The
  // dialog gets either the ticked records or the whole match, with an empty list of records in the
  // second case.
  return (
    <SelectionFrame
      aria-label={t("bulk.label")}
      count={
        all ? t("bulk.allMatchingSelected", counted(all.expectedTotal)) : t("bulk.selected", counted(chosen.length))
      }
      clearLabel={t("bulk.clear")}
      onClear={onClear}
    >
      {!all && matching && matching.expectedTotal > chosen.length && (
        <Button variant="ghost" size="sm" onClick={() => setAll({ ...matching, ticked: chosen.length })}>
          {t("bulk.selectAllMatching", counted(matching.expectedTotal))}
        </Button>
      )}
      {offered.map((each) => (
        <Button
          key={each}
          size="sm"
          variant={each === "approve" ? "primary" : "tertiary"}
          disabled={isTooMany}
          onClick={() => setDecision(each)}
        >
          {t(each === "request_info" ? "mobile.ask" : `actions.${each}`)}
        </Button>
      ))}
      {isTooMany && (
        <p role="alert" className="tw:w-full tw:text-sm tw:text-danger">
          {t("bulk.tooMany")}
        </p>
      )}
      {decision && (
        <DecisionDialog
          decision={decision}
          applications={all ? [] : chosen}
          everyMatch={all}
          canApproveForBrand={canApproveForBrand}
          onSubmit={submit}
          onClose={() => setDecision(undefined)}
        />
      )}
    </SelectionFrame>
  );
}
