/*
 * Asks which departments should get their day sheet by e-mail and hands the chosen ids to onSend.
 * Departments with a lead start out ticked. One without a lead can still be ticked, but its label
 * says that it has none, and the form can't be sent with nothing chosen.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxGroupField } from "@/kit/form/fields";
import { useCollection } from "@/workspace/useCollection";
import { departments as departmentList } from "../../departments";
import { useShowDayLabels } from "../useShowDayLabels";

interface SendToLeadsDialogProps {
  day: string;
  onSend: (departmentIds: string[]) => Promise<unknown>;
  onClose: () => void;
}

/** E-mails the leads of the chosen departments the links to their day sheets. */
export function SendToLeadsDialog({ day, onSend, onClose }: SendToLeadsDialogProps) {
  const { t, dayLabel, departmentName } = useShowDayLabels();
  const departments = useCollection(departmentList).rows;
  // Only an explicit false rules a member out, so one whose isLead is undefined counts as a lead.
  // A department without members has no lead, as some() is false for an empty list.
  const hasLead = ({ members }: (typeof departments)[number]) => members.some(({ isLead }) => isLead !== false);
  return (
    <FormDialog<{ departmentIds: string[] }>
      size="sm"
      title={t("daySheets.sendToLeads")}
      submitLabel={t("daySheets.send")}
      draftName={false}
      isTrifle={() => true}
      isSubmitDisabled={({ departmentIds }) => !departmentIds.length}
      initialValues={{ departmentIds: departments.filter(hasLead).map(({ id }) => id) }}
      onSubmit={({ departmentIds }) => onSend(departmentIds)}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("daySheets.sendBody", { day: dayLabel(day) })}</p>
      <CheckboxGroupField
        name="departmentIds"
        label={t("departments.title")}
        options={departments.map((department) => ({
          value: department.id,
          label: hasLead(department)
            ? departmentName(department)
            : `${departmentName(department)} (${t("departments.noLead")})`,
        }))}
      />
    </FormDialog>
  );
}
