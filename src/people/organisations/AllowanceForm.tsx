/*
 * Shows one dialog for both new passes and those that an organisation has already. The two share
 * their fields, title and closing, and differ in where the values come from and in what saves
 * them. New passes go through the organisation's own writes, while existing ones are saved as the
 * pass group behind them, after which the organisations are read anew.
 */
import { MomentField } from "@/artists/MomentField";
import { parse } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { Organisation, OrganisationAllowance } from "../organisations";
import { PassGroup, passGroups, passTypes } from "../passes";
import { useOrganisationLabels } from "../useOrganisationLabels";
import { useOrganisationWrites, type AllowanceValues } from "./organisation-writes";

interface AllowanceFormProps {
  organisation: Organisation;
  /** None for new passes. */
  allowance?: OrganisationAllowance;
  onClose: () => void;
}

/** The passes that an organisation may name. */
export function AllowanceForm({ organisation, allowance, onClose }: AllowanceFormProps) {
  const { t } = useOrganisationLabels();
  const { eventId } = useWorkspace();
  const { addAllowance } = useOrganisationWrites(organisation.id);
  const types = useCollection(passTypes).rows;
  // The group may not be among these rows, for instance while they load. The form then starts from
  // what the allowance itself tells. A row that is found is spread last, so its values win.
  const groups = useCollection(passGroups);
  // The group behind it is saved whole, so what isn't changed here stays as it is.
  const group = allowance && {
    ...parse(PassGroup, { ...allowance, id: allowance.groupId, organisationId: organisation.id }),
    ...groups.rows.find(({ id }) => id === allowance.groupId),
  };

  const shared = {
    title: t(allowance ? "allowanceForm.editTitle" : "allowanceForm.title"),
    onClose,
    children: (
      <>
        {/* The first ones are known by the organisation's name, which further ones would share. */}
        {organisation.allowances.length > 0 && <TextField name="name" label={t("form.name")} required />}
        <SelectField
          name="credentialId"
          label={t(group?.named ? "allowanceForm.newPassType" : "allowanceForm.passType")}
          hint={!types.length && t("allowanceForm.noTypes")}
          options={types.flatMap(({ credentialId, name }) =>
            credentialId ? { value: credentialId, label: name } : [],
          )}
          required
        />
        <FieldRow>
          <NumberField name="quota" label={t("allowanceForm.quota")} hint={t("allowanceForm.quotaHint")} min={1} />
          <MomentField onViewersClock isEnd name="cutoffAt" label={t("allowanceForm.cutoff")} />
        </FieldRow>
      </>
    ),
  };
  if (!group) {
    // The name field is left out while the organisation has no allowances, so the first one gets
    // its name from here. For further ones this is just what the field starts with.
    const fresh: AllowanceValues = { name: organisation.name, credentialId: null, quota: null, cutoffAt: null };
    return (
      <FormDialog {...shared} initialValues={fresh} onSubmit={addAllowance} submitLabel={t("allowanceForm.add")} />
    );
  }
  // Gives the starting values and the saving. The onSubmit below stands after the spread, so it
  // replaces this one and calls it inside.
  const form = groups.formOf(group);
  return (
    <FormDialog
      {...shared}
      {...form}
      onSubmit={async (values, submission) => {
        // The refresh runs after a failed save too, and finally passes the failure on, so the
        // dialog still gets to know of it.
        await form.onSubmit(values, submission).finally(() => refresh({ path: `event/${eventId}/organisations` }));
      }}
    />
  );
}
