import { useQuery } from "@tanstack/react-query";
import { useRef } from "react";
import { conflictCopyOf } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { SelectField } from "@/kit/form/fields";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { passTypes, type PassType } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { createCredential, credentialsQuery, deleteCredential, freshCredential } from "./credentials";
import { PassTypeFields } from "./PassTypeFields";

interface PassTypeFormProps {
  /** None for a new one. */
  type?: PassType;
  onClose: () => void;
}

export function PassTypeForm({ type, onClose }: PassTypeFormProps) {
  const { t } = usePassesLabels();
  const { eventId } = useWorkspace();
  const { rows, formOf } = useCollection(passTypes);
  const form = formOf(type);
  const credentials = useQuery(credentialsQuery(eventId)).data ?? [];
  const free = credentials.filter(({ id }) => !rows.some(({ credentialId }) => credentialId === id));
  /** Kept for the next try, should the type itself not be saved. */
  const made = useRef<string>(undefined);
  const showBadges = () => void refresh({ path: `event/${eventId}/credentials` });
  /** Passes name their type by its credential, so that each type needs one. */
  async function credentialFor({ credentialId, name }: PassType) {
    if (credentialId || made.current) return credentialId || made.current!;
    made.current = (await createCredential(eventId, { ...freshCredential, code: name.trim().toUpperCase() })).id;
    showBadges();
    return made.current;
  }
  /** Where a colleague has just given the type another one, nobody needs this. */
  function dropUnneeded(failure: unknown): never {
    const copy = conflictCopyOf(failure);
    const theirs = copy && form.valuesOf(copy).credentialId;
    if (made.current && theirs && theirs !== made.current) {
      void deleteCredential({ id: made.current }).then(showBadges, () => {});
      made.current = undefined;
    }
    throw failure;
  }
  return (
    <FormDialog
      {...form}
      size="lg"
      title={t(type ? "setup.editType" : "setup.addType")}
      submitLabel={type ? undefined : t("setup.addType")}
      onSubmit={async (values, { changes }) => {
        const credentialId = await credentialFor(values);
        await form.onSubmit({ ...values, credentialId }, { changes: { ...changes, credentialId } }).catch(dropUnneeded);
        notifySuccess(t("setup.typeSaved", { name: values.name }));
      }}
      onClose={onClose}
    >
      <PassTypeFields type={type} />
      {/* The passes of a type are found by what it is worn as, so that stays. */}
      {!type?.credentialId && (
        <SelectField
          name="credentialId"
          label={t("setup.credential")}
          placeholder={t("setup.newBadge")}
          isClearable
          options={free.map(({ id, code, type: kind }) => ({
            value: id,
            label: `${code} · ${t(`setup.kinds.${kind}`, kind)}`,
          }))}
        />
      )}
    </FormDialog>
  );
}
