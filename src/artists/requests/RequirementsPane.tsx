/*
 * Lists the documents an event asks for and edits who needs each of them. A requirement pairs a
 * scope with a scope value, which is a shift's id, a department or a role, depending on the scope.
 * The list turns that pair into readable text, and the form offers a matching field for it.
 * Departments are shown by label but stored in another form, so the form converts them when it
 * fills and converts them back when it submits.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { shiftTimes } from "@/people/shift-times";
import { shifts, type RotaShift } from "@/people/shifts";
import { useTeamNames } from "@/people/useTeamNames";
import { ListSection } from "@/workspace/ListSection";
import { useCollection } from "@/workspace/useCollection";
import { useStaffDocumentsLabels } from "../useStaffDocumentsLabels";
import { SCOPES, staffRequirements, type StaffRequirement } from "./staff-documents";

/**
 * Joins the shift's name and its time with a comma, so that shifts of the same name can be told
 * apart. The list and the select share it and so show a shift alike.
 */
function useShiftName() {
  const { format } = useStaffDocumentsLabels();
  const { when } = shiftTimes(format);
  return (shift: RotaShift) => `${shifts.nameOf(shift)}, ${when(shift)}`;
}

/** The documents that the event asks for, each with who needs it. */
export function RequirementsPane() {
  const { t } = useStaffDocumentsLabels();
  const shiftName = useShiftName();
  const { teamLabel } = useTeamNames();
  const shiftList = useCollection(shifts).rows;
  // Reads the scope first, since the value means nothing without it.
  function whoNeeds({ scope, scopeValue }: StaffRequirement): string {
    if (scope === "everyone") return t("scopes.everyone");
    // False for another scope and undefined for an id that isn't among the loaded shifts; both
    // fall through to the next return.
    const shift = scope === "shift" && shiftList.find(({ id }) => id === scopeValue);
    if (shift) return shiftName(shift);
    // A shift that wasn't found gets the general word for a shift, so its bare id is never shown.
    // A department goes through its label, and a role is shown as it is stored.
    return scope === "shift" ? t("scopes.shift") : scope === "department" ? teamLabel(scopeValue) : scopeValue;
  }
  return (
    <ListSection
      of={staffRequirements}
      title={t("title")}
      subtitle={t("subtitle")}
      empty={{ iconName: "notes", title: t("requirements.emptyTitle"), hint: t("requirements.emptyBody") }}
      add={t("requirements.add")}
      form={(requirement, { onClose }) => <RequirementForm requirement={requirement} onClose={onClose} />}
      removal={({ title }) => ({
        title: t("requirements.deleteTitle"),
        message: t("requirements.deleteMessage", { title }),
        label: t("requirements.stop"),
        notice: t("requirements.stopped"),
      })}
      columns={[
        {
          key: "title",
          title: t("requirements.name"),
          sortable: true,
          width: "minmax(220px, 2fr)",
          render: ({ title }) => <span className="tw:font-medium tw:text-ink">{title}</span>,
        },
        {
          key: "scope",
          title: t("requirements.scope"),
          isMobileSummary: true,
          width: "minmax(200px, 2fr)",
          render: whoNeeds,
        },
      ]}
    />
  );
}

/**
 * Only these two scopes take a typed name, and this gives the ending of the label's key: "role"
 * leads to `requirements.whichRole`.
 */
const WHICH = { department: "whichDepartment", role: "whichRole" } as const;

/**
 * Without a requirement the form adds a new one. With one it edits, which changes the title and
 * leaves the submit label to the dialog.
 */
function RequirementForm({ requirement, onClose }: { requirement?: StaffRequirement; onClose: () => void }) {
  const { t } = useStaffDocumentsLabels();
  const { t: ofRequests } = useTranslation("eventFileRequests");
  const form = useCollection(staffRequirements).formOf(requirement);
  const shiftList = useCollection(shifts).rows;
  const shiftName = useShiftName();
  const { teamLabel, storedTeam } = useTeamNames();
  // Ties the text field to its list of suggestions by an id that is unique on the page.
  const namesId = useId();
  // Converts the value in either direction, depending on the function passed in, and touches
  // departments only. A role or a shift's id comes back unchanged.
  const withTeam = (values: StaffRequirement, nameOf: (team: string) => string) =>
    values.scope === "department" ? { ...values, scopeValue: nameOf(values.scopeValue) } : values;
  // Both the initial values and a copy read through `valuesOf` get team labels, so they can be
  // compared like with like. Changing the scope empties the value, as a shift's id would make no
  // sense as a role. The key on the text field gives department and role separate inputs.
  // Suggestions come from the shifts: the Set drops repeats and blank names are skipped, so "Bar",
  // "Bar" and a blank give one option.
  return (
    <FormDialog
      {...form}
      initialValues={withTeam(form.initialValues, teamLabel)}
      valuesOf={(copy) => withTeam(form.valuesOf(copy), teamLabel)}
      title={t(requirement ? "requirements.editTitle" : "requirements.title")}
      submitLabel={requirement ? undefined : t("requirements.add")}
      onSubmit={async (values, submission) => {
        // The form holds the label, so the stored name has to be restored before anything is
        // written.
        const stored = withTeam(values, storedTeam);
        // The submission's own changes were made from the form's values, so the scope value is
        // overwritten with the stored one. It is included on each submit, even if only the title
        // was edited.
        const changes = { ...submission.changes, scopeValue: stored.scopeValue };
        await form.onSubmit(stored, { ...submission, changes });
        // Comes after the await, so a failed write throws before success is announced.
        notifySuccess(t("toasts.saved"));
      }}
      onClose={onClose}
    >
      {({ values: { title, scope }, set }) => (
        <>
          <p>{t("requirements.intro")}</p>
          <TextField
            name="title"
            label={t("requirements.name")}
            placeholder={t("requirements.namePlaceholder")}
            hint={!!requirement && title !== form.initialValues.title && ofRequests("form.acceptedStays")}
            required
            isFirst
          />
          <SelectField
            name="scope"
            label={t("requirements.scope")}
            options={SCOPES.map((value) => ({ value, label: t(`scopes.${value}`) }))}
            onChange={() => set("scopeValue", "")}
          />
          {(scope === "department" || scope === "role") && (
            <>
              <TextField
                key={scope}
                name="scopeValue"
                label={t(`requirements.${WHICH[scope]}`)}
                list={namesId}
                required
              />
              <datalist id={namesId}>
                {[...new Set(shiftList.map((shift) => shift[scope]))].map(
                  (name) => name && <option key={name}>{scope === "department" ? teamLabel(name) : name}</option>,
                )}
              </datalist>
            </>
          )}
          {scope === "shift" && (
            <SelectField
              name="scopeValue"
              label={t("requirements.whichShift")}
              required
              isSearchable
              options={shiftList.map((shift) => ({ value: shift.id, label: shiftName(shift) }))}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}
