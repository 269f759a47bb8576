/*
 * Lays out one advance for reading or editing: status and due date on top, then the answers panel,
 * a card for each needed section, and a bar from which skipped sections can be restored. The main
 * actions are created once in the sheet and handed to the head, the cards and the new-section
 * form, so these share one pending state. Cards report unsaved edits back up, and while the tally
 * is above zero a guard on leaving the route is mounted.
 */
import { useCallback, useState } from "react";
import { Button } from "@/kit/actions/Button";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { labelled } from "@/kit/values/labelled";
import type { Advance } from "../advancing";
import { useAdvancingLabels } from "../useAdvancingLabels";
import { neededSections } from "./advance-state";
import { AdvanceAnswersPanel } from "./AdvanceAnswersPanel";
import type { AdvancePanelProps } from "./AdvanceDrawer";
import { AdvanceStatus } from "./AdvanceStatus";
import { SectionCard } from "./SectionCard";
import { SkippedSectionsBar } from "./SkippedSectionsBar";
import { useAdvanceActions, type AdvanceActions } from "./useAdvanceActions";
import { useAdvancePlanSectionActions } from "./useAdvancePlanSectionActions";

/** What an act needs, section by section. */
export function AdvanceSheet({ eventId, advance, canEdit }: AdvancePanelProps) {
  const { t, formatInstantDay } = useAdvancingLabels();
  const actions = useAdvanceActions(eventId, advance);
  const { updateSection } = useAdvancePlanSectionActions(eventId, advance.id);
  const [unsaved, setUnsaved] = useState(0);
  // The updater form works from the latest count, so several cards reporting at once are all
  // counted, and useCallback keeps the function the same between renders. Each true needs one
  // matching false: two cards reporting true give 2, one false brings it to 1, and the guard stays
  // until 0.
  const countUnsaved = useCallback((isMore: boolean) => setUnsaved((count) => count + (isMore ? 1 : -1)), []);
  const sections = neededSections(advance);
  // Needed sections with at least one entry in orinFields; the others are left out of the bulk
  // accept.
  const byOrin = sections.filter(({ orinFields }) => Object.keys(orinFields).length > 0);
  // Counts fields, not sections: two fields in one section and one in another make 3.
  const count = byOrin.flatMap(({ orinFields }) => Object.keys(orinFields)).length;

  function acceptAll() {
    // Starts one save per section without waiting in between, each with that section's own
    // version.
    for (const section of byOrin)
      actions.saveSection.start({ section, patch: { acceptOrinFields: true }, version: section.version });
  }
  return (
    <>
      <SheetHead {...{ advance, canEdit, actions }} />
      {advance.status === "signed_off" && (
        <Callout iconName="tick-circle">
          {t("sheet.signedOffNotice", { date: formatInstantDay(advance.signedOffAt) })}
        </Callout>
      )}
      <AdvanceAnswersPanel {...{ eventId, advance, canEdit }} />
      {count > 0 && canEdit && (
        <Callout iconName="sparkle">
          {t("sheet.orinNotice", { count })}
          <Button size="xs" variant="tertiary" isLoading={actions.saveSection.isPending} onClick={acceptAll}>
            {t("actions.acceptAllOrin")}
          </Button>
        </Callout>
      )}
      {sections.map((section) => (
        <SectionCard
          key={section.id}
          {...{ section, canEdit, actions }}
          participantKind={advance.participantKind}
          onUnsaved={countUnsaved}
        />
      ))}
      {canEdit && <NewSection actions={actions} />}
      <SkippedSectionsBar
        sections={advance.sections.filter(({ skipped }) => skipped)}
        participantKind={advance.participantKind}
        disabled={!canEdit || updateSection.isPending}
        onRestore={(section) => updateSection.start({ section, skipped: false })}
      />
      {unsaved > 0 && (
        <RouteLeavingGuard recordParams={["advance", "part"]} routerWillLeave={() => actions.saveSection.isPending} />
      )}
    </>
  );
}

interface PartProps {
  actions: AdvanceActions;
}

/**
 * Editors get a date picker; others see the due date as text, and only while one is set and the
 * advance is not signed off. The picker's text is cut to its first ten characters, the length of a
 * YYYY-MM-DD day, so a time after the day is dropped and an empty text stays empty.
 */
function SheetHead({ advance, canEdit, actions }: PartProps & { advance: Advance; canEdit: boolean }) {
  const { t, daysToShow, formatDate } = useAdvancingLabels();
  const { status, dueDate, performanceAt } = advance;
  return (
    <SurfaceCard className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-4">
      <div className="tw:flex tw:flex-col tw:items-start tw:gap-2">
        <AdvanceStatus status={status} />
        <span>{[formatDate(performanceAt, true), daysToShow(advance.daysToShow)].filter(Boolean).join(" · ")}</span>
      </div>
      {canEdit ? (
        <FormControl
          label={t("sheet.dueDate")}
          hint={t("sheet.dueDateHint")}
          htmlFor="advance-due-date"
          className="tw:w-full tw:sm:w-72"
        >
          <DatePicker
            id="advance-due-date"
            showTimeSelect={false}
            isClearable
            disabled={actions.setDueDate.isPending}
            value={dueDate ?? ""}
            onChange={(text) => actions.setDueDate.start(text.slice(0, 10))}
          />
        </FormControl>
      ) : (
        dueDate && status !== "signed_off" && labelled(t("sheet.dueDate"), formatDate(dueDate))
      )}
    </SurfaceCard>
  );
}

function NewSection({ actions: { addSection } }: PartProps) {
  const { t } = useAdvancingLabels();
  const [label, setLabel] = useState("");
  return (
    <form
      className="tw:flex tw:flex-wrap tw:gap-2"
      onSubmit={(event) => {
        // Keeps the browser from submitting the form itself, which would reload the page.
        event.preventDefault();
        // The field is cleared only once the section has been added, so a failed attempt keeps the
        // typed label. The empty second handler keeps the failure from surfacing as an unhandled
        // rejection.
        void addSection(label.trim()).then(
          () => setLabel(""),
          () => {},
        );
      }}
    >
      <Input
        className="tw:min-w-48 tw:flex-1"
        aria-label={t("actions.addSection")}
        placeholder={t("sheet.newSectionPlaceholder")}
        value={label}
        onChange={({ target }) => setLabel(target.value)}
      />
      <Button type="submit" variant="tertiary" disabled={!label.trim()} isLoading={addSection.isPending}>
        {t("actions.addSection")}
      </Button>
    </form>
  );
}
