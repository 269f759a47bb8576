/*
 * Draws the fields that adding and editing kit have in common. It keeps no values itself: the
 * field names tie it to the form around it, whose values need `ownership`, `departmentId` and
 * `notes`, and `condition` too when `withCondition` is set.
 */
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { departments as departmentList } from "@/people/departments";
import { useCollection } from "@/workspace/useCollection";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";

export const CONDITIONS = ["good", "damaged", "not_in_use"];
const OWNERSHIPS = ["own", "hired"];

/** What is asked of all kit, whether it is one thing or many. */
export function KitFields({ withCondition }: { withCondition?: boolean }) {
  const { t, conditionLabel } = useLostPropertyLabels();
  const departments = useCollection(departmentList).rows;
  const ownership = (
    <SelectField
      name="ownership"
      label={t("addKit.ownership")}
      options={OWNERSHIPS.map((value) => ({ value, label: t(`ownership.${value}`) }))}
    />
  );
  // With no departments this is `false`, which React draws as nothing, so the form has no empty
  // select.
  const department = departments.length > 0 && (
    <SelectField
      name="departmentId"
      label={t("radio.department")}
      placeholder={t("radio.noDepartment")}
      isClearable
      options={departments.map(({ id, name }) => ({ value: id, label: name }))}
    />
  );
  // Ownership shares its row with the condition if that is asked for, and the department then
  // moves below; otherwise the department takes that place.
  return (
    <>
      <FieldRow>
        {ownership}
        {withCondition ? (
          <SelectField
            name="condition"
            label={t("list.condition")}
            options={CONDITIONS.map((value) => ({ value, label: conditionLabel(value) }))}
          />
        ) : (
          department
        )}
      </FieldRow>
      {withCondition && department}
      <TextAreaField name="notes" label={t("drawer.notes")} rows={2} />
    </>
  );
}
