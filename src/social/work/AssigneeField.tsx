/*
 * Lets a form pick somebody from a brand's team by searching. The select works with ids as text,
 * while the form keeps the whole person, so the field translates both ways. It has to stand inside
 * a form that has an `assignee` value.
 */
import { useTranslation } from "react-i18next";
import { SearchSelect } from "@/kernel/pickers/SearchSelect";
import { Field } from "@/kit/form/Field";
import type { SelectOption } from "@/kit/select/Select";
import { assigneeSource, toAssigneeOption, type WorkItemAssignee } from "./work-assignees";

/** Somebody of the brand's team, or nobody: the form's `assignee`. Its texts stand in the `socialWork` catalogue. */
export function AssigneeField({ brandId, label }: { brandId: string; label: string }) {
  // A person with id 7 is handed to the select as "7" and nobody as an empty text. Clearing the
  // choice yields no person, so the form gets null.
  const { t } = useTranslation("socialWork", { keyPrefix: "assignment" });
  return (
    <Field<WorkItemAssignee | null> name="assignee" label={label}>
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
  );
}
