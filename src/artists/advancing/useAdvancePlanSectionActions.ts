/*
 * Changes which sections an advance has and when they are due, and keeps templates of sections for
 * the event. A template can be previewed and then applied through the same request, told apart by
 * one flag. Writes that change something refresh both the advances and the templates; the preview
 * refreshes neither.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { advancePath, advancesPath, type AdvanceSection } from "../advancing";
import { useAdvancePlanErrors } from "../useAdvancePlanErrors";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";
import { PlanPreview, templatesPath, type AdvanceTemplate } from "./plan";

/** Which sections an act's advance has, and the saved sets of them. */
export function useAdvancePlanSectionActions(eventId: string, advanceId: string) {
  const { t } = useAdvancePlanLabels();
  const errorText = useAdvancePlanErrors();
  const path = advancePath(eventId, advanceId);
  // Two paths, because these writes touch either the advance or the templates, and one set of
  // settings serves both.
  const shared = {
    refreshes: { path: [advancesPath(eventId), templatesPath(eventId)] },
    failure: errorText.forWrite,
  };
  // Called once with the flag, it gives the function that `useWrite` runs. Preview and application
  // thus share path, body and parser, and differ in `preview` alone.
  const applying = (preview: boolean) => async (template: AdvanceTemplate) =>
    readAnswer(PlanPreview, await apiClient.post(`${path}/template`, { template_id: Number(template.id), preview }));
  return {
    updateSection: useWrite({
      ...shared,
      // The two changes are independent. One left undefined drops out of a JSON body, while a due
      // date of null stays in it as null.
      write: ({ section, ...changes }: { section: AdvanceSection; skipped?: boolean; dueDate?: string | null }) =>
        apiClient.patch(`${path}/sections/${section.id}/plan`, {
          skipped: changes.skipped,
          due_date: changes.dueDate,
          expected_version: section.version,
        }),
    }),
    previewTemplate: useWrite({ failure: errorText.forWrite, write: applying(true) }),
    applyTemplate: useWrite({
      ...shared,
      write: applying(false),
      success: (_, { name }) => t("plan.applied", { name }),
    }),
    saveTemplate: useWrite({
      ...shared,
      // An empty `actsLike` is sent as null. Sections are rebuilt with just their key, label and
      // days, so other fields that they may carry don't go along.
      write: ({ name, actsLike, sections }: Pick<AdvanceTemplate, "name" | "actsLike" | "sections">, attempt) =>
        apiClient.post(
          templatesPath(eventId),
          {
            name,
            acts_like: actsLike || null,
            sections: sections.map(({ sectionKey, label, dueDays }) => ({
              section_key: sectionKey,
              label,
              due_days: dueDays,
            })),
            from_advance_id: Number(advanceId),
          },
          attempt,
        ),
      success: (_, { name }) => t("plan.saved", { name }),
    }),
    removeTemplate: useWrite({
      ...shared,
      // Templates belong to the event, so the path starts from `templatesPath` and not from the
      // advance.
      write: ({ id, version }: AdvanceTemplate) =>
        apiClient.delete(`${templatesPath(eventId)}/${id}`, { params: { expected_version: version } }),
      // Is given the template that `write` will receive, for its name.
      confirm: ({ name }) => ({
        title: t("plan.sets.removeTitle", { name }),
        message: t("plan.sets.removeBody"),
        confirmLabel: t("actions.remove"),
        tone: "danger",
      }),
      success: t("plan.removed"),
    }),
  };
}
