/*
 * Lets the team choose which sections an act needs and when each is due, and reuse such choices as
 * named sets. Ticking a box or picking a date saves at once, and the row shows the new value while
 * that is under way. A set is applied in two steps on the same button: the first click fetches a
 * preview of what would change, the second applies it. Saving a set turns due dates into days
 * before the performance.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TextField } from "@/kit/form/TextField";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { NamedItem } from "@/kit/layout/NamedItem";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import type { Advance, AdvanceSection } from "../advancing";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";
import { neededSections } from "./advance-state";
import { templatesQuery, type AdvanceTemplate, type PlanPreview } from "./plan";
import { useAdvancePlanSectionActions } from "./useAdvancePlanSectionActions";

const DAY_MS = 86_400_000;

/**
 * The dialog is open for as long as it is mounted; onClose is expected to unmount it.
 */
interface SectionPlanDialogProps {
  eventId: string;
  advance: Advance;
  onClose: () => void;
}

/** Which sections an act needs and by when, and the sets that the team keeps for other acts. */
export function SectionPlanDialog({ eventId, advance, onClose }: SectionPlanDialogProps) {
  const { t } = useAdvancePlanLabels();
  const actions = useAdvancePlanSectionActions(eventId, advance.id);
  const templates = useQuery(templatesQuery(eventId));
  // The set and its preview are kept together, so the notice can't end up under another set. There
  // is room for one: previewing a second set takes the first back to its preview button.
  const [seen, setSeen] = useState<{ template: AdvanceTemplate; preview: PlanPreview }>();
  const [isSaving, setSaving] = useState(false);
  const { performerName: performer, performanceAt, sections } = advance;

  // Days from the due date to the performance, or null if either is missing. A performance on the
  // 20th at 21:00 with answers due on the 13th gives 7, and a due date after the performance gives
  // a negative number. Cutting off the time first keeps the hour of the show from shifting the
  // count.
  const dueDays = ({ dueDate }: AdvanceSection) =>
    dueDate && performanceAt
      ? Math.round((Date.parse(performanceAt.slice(0, 10)) - Date.parse(dueDate)) / DAY_MS)
      : null;
  // Splits the pending change into its section and the new values, which are then laid over that
  // one row. Without this the box would jump back until the saved section arrives. With nothing
  // pending, changing is undefined and no row matches.
  const { section: changing, ...changes } = actions.updateSection.pendingInput ?? {};
  // Locks the rows during either action, since applying a set changes the same sections that the
  // rows edit.
  const isBusy = actions.updateSection.isPending || actions.applyTemplate.isPending;

  // A saved set takes only the needed sections, each with its dueDays, so the timing can carry
  // over to an act that performs on another day. Rows, in contrast, are drawn for skipped sections
  // too, or nobody could tick them again.
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("plan.title", { performer })}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t("actions.done")}</Button>}
      additionalContent={
        <>
          {isSaving && (
            <FormDialog
              title={t("plan.sets.save")}
              initialValues={{ name: "", actsLike: "" }}
              onSubmit={(draft) =>
                actions.saveTemplate({
                  ...draft,
                  sections: neededSections(advance).map((section) => ({ ...section, dueDays: dueDays(section) })),
                })
              }
              onClose={() => setSaving(false)}
            >
              <TextField
                name="name"
                label={t("plan.sets.name")}
                required={t("errors.codes.template_name_required")}
                isFirst
              />
              <TextField
                name="actsLike"
                label={t("plan.sets.actsLike")}
                hint={t("plan.sets.actsLikeHint")}
                maxLength={200}
              />
            </FormDialog>
          )}
          {actions.removeTemplate.dialog}
        </>
      }
    >
      <p className="tw:mt-0 tw:text-ink-soft">{t("plan.intro")}</p>
      <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
        {sections.map((section) => (
          <PlanSectionRow
            key={section.id}
            section={section.id === changing?.id ? { ...section, ...changes } : section}
            isBusy={isBusy}
            participantKind={advance.participantKind}
            onChange={(next) => actions.updateSection.start({ section, ...next })}
          />
        ))}
      </ul>
      <div className="tw:mt-6 tw:mb-2 tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <h3 className="tw:text-base tw:font-semibold">{t("plan.sets.title")}</h3>
        <Button size="sm" variant="tertiary" onClick={() => setSaving(true)}>
          {t("plan.sets.save")}
        </Button>
      </div>
      <LoadState of={templates} empty={<p className="tw:text-ink-soft">{t("plan.sets.none")}</p>}>
        {(sets) =>
          sets.map((template) => {
            // Compared by id, because reloading the list can bring new objects for the same sets.
            const isSeen = seen?.template.id === template.id;
            return (
              <NamedItem
                as="article"
                key={template.id}
                aria-label={template.name}
                className="tw:border-t tw:border-line tw:py-3"
              >
                <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
                  <div className="tw:min-w-40 tw:grow">
                    <div className="tw:font-medium">{template.name}</div>
                    <div className="tw:text-sm tw:text-ink-soft">
                      {[
                        t("plan.sets.count", { count: template.sections.length }),
                        template.actsLike && t("plan.sets.forActs", { acts: template.actsLike }),
                      ]
                        .filter(Boolean)
                        .join(" · ")}
                    </div>
                  </div>
                  <Button size="sm" variant="tertiary" onClick={() => actions.removeTemplate.start(template)}>
                    {t("actions.remove")}
                  </Button>
                  <Button
                    size="sm"
                    variant="tertiary"
                    isLoading={(isSeen ? actions.applyTemplate : actions.previewTemplate).isPending}
                    onClick={() => {
                      // After applying, the preview is cleared and the button offers a preview
                      // again. If applying fails, the preview stays and the button can be pressed
                      // once more; if the preview fails, whatever was shown before remains.
                      if (isSeen) void actions.applyTemplate(template).then(() => setSeen(undefined), ignore);
                      else
                        void actions
                          .previewTemplate(template)
                          .then((preview) => setSeen({ template, preview }), ignore);
                    }}
                  >
                    {t(isSeen ? "plan.sets.apply" : "plan.sets.preview")}
                  </Button>
                </div>
                {isSeen && <PlanPreviewNotice preview={seen.preview} />}
              </NamedItem>
            );
          })
        }
      </LoadState>
    </BaseModal>
  );
}

/**
 * Handles the rejection of a promise that nobody awaits, which would otherwise be reported as
 * unhandled. It can stand below the component because it is read only on a click, long after the
 * module has loaded.
 */
const ignore = () => {};

/**
 * Section holds the values to display, which may include a change that is still being saved.
 */
interface PlanSectionRowProps {
  section: AdvanceSection;
  participantKind: string;
  isBusy: boolean;
  /**
   * Carries only what was changed. A missing dueDate leaves the date alone, whereas null removes
   * it.
   */
  onChange: (changes: { skipped?: boolean; dueDate?: string | null }) => void;
}

/**
 * One section with its box and, if it is needed, its due date.
 */
function PlanSectionRow({ section, participantKind, isBusy, onChange }: PlanSectionRowProps) {
  const { t, sectionLabel } = useAdvancePlanLabels();
  const label = sectionLabel(section, participantKind);
  // The box means "needed", the opposite of the stored skipped, hence the two negations. Unticking
  // sends skipped alone and hides the date without clearing it. An emptied date picker gives empty
  // text, which is sent as null.
  return (
    <li className="tw:flex tw:min-h-14 tw:flex-wrap tw:items-center tw:justify-between tw:gap-2 tw:py-2">
      <TwCheckbox
        label={label}
        checked={!section.skipped}
        disabled={isBusy}
        onChange={({ target }) => onChange({ skipped: !target.checked })}
      />
      {!section.skipped && (
        <DatePicker
          className="tw:w-44"
          showTimeSelect={false}
          isClearable
          ariaLabel={t("plan.dueFor", { section: label })}
          placeholder={t("plan.dueDate")}
          disabled={isBusy}
          value={section.dueDate ?? ""}
          onChange={(text) => onChange({ dueDate: text.slice(0, 10) || null })}
        />
      )}
    </li>
  );
}

/**
 * Tells in a few sentences what applying the set would do, going by the number of sections in each
 * group.
 */
function PlanPreviewNotice({ preview }: { preview: PlanPreview }) {
  const { t } = useAdvancePlanLabels();
  // The short name matters: the keys of the object below become the last part of the translation
  // keys.
  const { add, skip, restore, keepWithAnswers: keep } = preview;
  // Groups without sections are dropped and the rest keep this order. Two to add, none to skip,
  // one to restore and none to keep give two sentences, with counts 2 and 1.
  const changes = Object.entries({ add, skip, restore, keep })
    .filter(([, sections]) => sections.length > 0)
    .map(([name, { length: count }]) => t(`plan.preview.${name}`, { count }));
  // When no group has any sections there is nothing to join, and the text for an unchanged plan is
  // shown instead.
  return <Callout className="tw:mt-2">{sentences(...changes) || t("plan.preview.same")}</Callout>;
}
