/*
 * Sets a type, a group or both on a selection of passes in one go. A field left empty changes
 * nothing, and the type reaches just the passes without a `personKind`. Each pass is saved by a
 * change of its own, and `tellSaved` gets the passes and their pending saves side by side.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField } from "@/kit/form/fields";
import { useCollection } from "@/workspace/useCollection";
import { useNamesInShort } from "@/workspace/useNamesInShort";
import { passes as passList, type PassRecord } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { usePassSetup } from "./pass-setup";
import { ReprintNote } from "./ReprintNote";
import { useTellSaved } from "./useTellSaved";

/** Gives several passes one type or group, such as those that a spreadsheet has brought. */
export function PlanPassesDialog({ passes, onClose }: { passes: PassRecord[]; onClose: () => void }) {
  const { t } = usePassesLabels();
  const { typeOptions, groupOptions } = usePassSetup();
  const { change } = useCollection(passList);
  const tellSaved = useTellSaved();
  const inShort = useNamesInShort();
  const count = passes.length;
  // People from the event's lists keep the type that they were added with.
  const withOwnType = passes.filter(({ personKind }) => !personKind);
  // One entry for each issued pass that can take a new type. The note compares this list with the
  // same one after the choice: ["a", "b"] becomes ["b", "b"] when "b" is chosen, and stays equal
  // when nothing is.
  const issuedTypes = withOwnType.flatMap(({ status, credentialId }) => (status === "issued" ? [credentialId] : []));
  return (
    <FormDialog
      title={t("plan.title", { count })}
      draftName={false}
      initialValues={{ credentialId: "", groupId: "" }}
      isSubmitDisabled={({ credentialId, groupId }) => !(credentialId && withOwnType.length) && !groupId}
      onSubmit={async ({ credentialId, groupId }) => {
        // Of five passes, two with a `personKind`, a type alone changes three. With a group all
        // five change, and those two get the group without the type.
        const changed = groupId ? passes : withOwnType;
        const changesTo = ({ personKind }: PassRecord) => ({
          ...(credentialId && !personKind && { credentialId }),
          ...(groupId && { groupId }),
        });
        // The saves all start here, before any is awaited, and stand in the order of `changed`.
        const saving = changed.map((pass) => change(pass, changesTo(pass)));
        await tellSaved(changed, saving, t("plan.saved", { count: changed.length }));
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <p className="tw:font-medium">{inShort(passes.map(({ personName }) => personName))}</p>
          <SelectField
            name="credentialId"
            label={t("fields.type")}
            placeholder={t("plan.asItIs")}
            hint={withOwnType.length < count && t("plan.ownOnly")}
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
          <ReprintNote saved={issuedTypes} now={issuedTypes.map((type) => values.credentialId || type)} />
        </>
      )}
    </FormDialog>
  );
}
