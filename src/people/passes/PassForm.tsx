/*
 * Adds a pass or edits one in a single form dialog. The values belong to the form state from
 * formOf; the fields name the value they edit, and the render function receives the values and a
 * setter for the parts that depend on one another. On submit, the running write goes to tellSaved
 * together with the record as it was before and the message to show. A pass with a personKind gets
 * a note in place of its name, contact and type fields.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { PhoneField, SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { sentences } from "@/kit/values/sentences";
import { useCollection } from "@/workspace/useCollection";
import { passes, type PassRecord } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { OwnAccessFields } from "./access-fields";
import { usePassSetup } from "./pass-setup";
import { ReprintNote } from "./ReprintNote";
import { useTellSaved } from "./useTellSaved";

interface PassFormProps {
  /** None for a new one. */
  pass?: PassRecord;
  onClose: () => void;
}

export function PassForm({ pass, onClose }: PassFormProps) {
  const { t } = usePassesLabels();
  // The plain groups are needed beside their options, because choosing a group looks up the type
  // that the group carries.
  const { typeOptions, groupOptions, groups, typeOf, zonesOf, daysOf } = usePassSetup();
  // With exactly one type to choose from, that one is handed to formOf as the starting type. With
  // none or several, only is undefined and the start is null, so the choice is left open.
  const [only] = typeOptions.length === 1 ? typeOptions : [];
  const form = useCollection(passes).formOf(pass, { credentialId: only?.value ?? null });
  const tellSaved = useTellSaved();
  // True for a new pass too, as there is no record yet. When false, choosing a group does not
  // touch the type either, since its field is not on the form.
  const isOwn = !pass?.personKind;
  // Run once on the saved record and once on the current values of an issued pass, so that
  // ReprintNote gets two lists with matching places. Days are sorted into a new array: the same
  // days picked in another order give the same entry, and the source array is left alone. Email,
  // phone and group have no entry of their own.
  const printedOf = (each: PassRecord) => [
    each.personName,
    each.role,
    each.organisation,
    each.credentialId,
    zonesOf(each),
    daysOf(each).toSorted(),
    each.parking,
    each.vehiclePlate,
  ];
  return (
    <FormDialog
      {...form}
      size="lg"
      title={pass ? t("drawer.editTitle", { name: pass.personName }) : t("actions.add")}
      submitLabel={pass ? undefined : t("actions.add")}
      onSubmit={(values, submission) =>
        tellSaved(
          pass ? [pass] : [],
          [form.onSubmit(values, submission)],
          t(pass ? "drawer.saved" : "added", { name: values.personName }),
        )
      }
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          {isOwn ? (
            <>
              <TextField name="personName" label={t("fields.name")} required isFirst />
              <FieldRow>
                <TextField
                  name="email"
                  type="email"
                  label={t("fields.email")}
                  check={(email) => !isValidEmail(email) && t("fields.emailInvalid")}
                />
                <PhoneField name="phone" label={t("fields.phone")} />
              </FieldRow>
              <SelectField
                name="credentialId"
                label={t("fields.type")}
                hint={!typeOptions.length && t("fields.noTypesYet")}
                options={typeOptions}
                isClearable
              />
            </>
          ) : (
            <p className="tw:text-ink-soft">{sentences(t("drawer.fromRecord"), t("plan.ownOnly"))}</p>
          )}
          <FieldRow>
            <TextField name="role" label={t("fields.role")} />
            <TextField name="organisation" label={t("fields.organisation")} />
          </FieldRow>
          <SelectField
            name="groupId"
            label={t("fields.group")}
            placeholder={t("fields.noGroup")}
            options={groupOptions}
            isClearable
            onChange={(groupId) => {
              // Undefined when the field is cleared or the group has no type; the type on the form
              // then stays as it is.
              const ofGroup = groups.find(({ id }) => id === groupId)?.credentialId;
              // A group fills in a missing type but does not replace one. A pass of type A moved
              // to a group of type B keeps A; a pass without a type gets B.
              if (isOwn && ofGroup && !values.credentialId) set("credentialId", ofGroup);
            }}
          />
          <OwnAccessFields
            ofType={{
              zoneIds: typeOf(values)?.access.zone_ids ?? [],
              validDates: typeOf(values)?.access.valid_dates ?? [],
            }}
          />
          <ToggleField name="parking" label={t("fields.parking")}>
            <TextField name="vehiclePlate" label={t("fields.plate")} />
          </ToggleField>
          {pass?.status === "issued" && <ReprintNote saved={printedOf(pass)} now={printedOf(values)} />}
        </>
      )}
    </FormDialog>
  );
}
