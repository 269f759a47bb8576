import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { SelectField } from "@/kit/form/fields";
import { useCollection } from "@/workspace/useCollection";
import { passes as passList, type PassRecord } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { usePassSetup } from "./pass-setup";

/** Gives several passes one type or group, such as those that a spreadsheet has brought. */
export function PlanPassesDialog({ passes, onClose }: { passes: PassRecord[]; onClose: () => void }) {
  const { t } = usePassesLabels();
  const { typeOptions, groupOptions } = usePassSetup();
  const { change } = useCollection(passList);
  const count = passes.length;
  return (
    <FormDialog
      title={t("plan.title", { count })}
      draftName={false}
      initialValues={{ credentialId: "", groupId: "" }}
      isSubmitDisabled={({ credentialId, groupId }) => !credentialId && !groupId}
      onSubmit={async ({ credentialId, groupId }) => {
        const changes = { ...(credentialId && { credentialId }), ...(groupId && { groupId }) };
        await Promise.all(passes.map((pass) => change(pass, changes)));
        notifySuccess(t("plan.saved", { count }));
      }}
      onClose={onClose}
    >
      <SelectField
        name="credentialId"
        label={t("fields.type")}
        placeholder={t("plan.asItIs")}
        hint={passes.some(({ personKind }) => personKind) && t("plan.ownOnly")}
        options={typeOptions}
        isClearable
      />
      <SelectField
        name="groupId"
        label={t("fields.group")}
        placeholder={t("plan.asItIs")}
        options={groupOptions}
        isClearable
      />
    </FormDialog>
  );
}
