/*
 * Shows a form with a single field for choosing a person and hands the choice to `onAssign` on
 * submit. The form holds the whole person rather than an id, while the select works with ids as
 * text, so the field translates between them: `String(value.id)` on the way in, the option's
 * `person` on the way out. Clearing the select stores null, which is submitted as nobody.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SearchSelect } from "@/kernel/pickers/SearchSelect";
import { Field } from "@/kit/form/Field";
import type { SelectOption } from "@/kit/select/Select";
import { assigneeSource, toAssigneeOption, type WorkItemAssignee } from "./work-assignees";

interface AssigneePickerModalProps {
  brandId: string;
  /**
   * Only the starting value of the form; the choice made in the dialog stays there until it is
   * submitted.
   */
  assignee: WorkItemAssignee | null;
  /** Null for nobody. */
  onAssign: (person: WorkItemAssignee | null) => unknown;
  onClose: () => void;
}

/** Gives work to somebody of the brand's team. Its texts stand in the `socialWork` catalogue. */
export function AssigneePickerModal({ brandId, assignee, onAssign, onClose }: AssigneePickerModalProps) {
  const { t } = useTranslation("socialWork", { keyPrefix: "assignment" });
  // The present choice is passed as `known` because the search results needn't contain it, and the
  // select has only an id to go by. What `onAssign` returns goes back to the form, so a promise
  // from it isn't lost.
  return (
    <FormDialog
      size="sm"
      title={t("title")}
      submitLabel={t("save")}
      cancelLabel={t("cancel")}
      initialValues={{ assignee }}
      draftName={false}
      onSubmit={(values) => onAssign(values.assignee)}
      onClose={onClose}
    >
      <Field<WorkItemAssignee | null> name="assignee" label={t("search")}>
        {({ id, value, set, leave }) => (
          <SearchSelect
            id={id}
            source={assigneeSource(brandId, t("moreResults"))}
            known={value ? [toAssigneeOption(value)] : []}
            value={value ? String(value.id) : ""}
            onChange={(_, option) => set(option?.person ?? null)}
            onBlur={leave}
            isClearable
            placeholder={t("nobody")}
            noOptionsMessage={t("noMatches")}
            formatOptionLabel={({ label, person }: SelectOption & { person?: WorkItemAssignee }) => (
              <span className="tw:flex tw:min-w-0 tw:items-baseline tw:gap-2">
                <span className="tw:truncate">{label}</span>{" "}
                {person?.email && <span className="tw:truncate tw:text-sm tw:text-ink-soft">{person.email}</span>}
              </span>
            )}
          />
        )}
      </Field>
    </FormDialog>
  );
}
