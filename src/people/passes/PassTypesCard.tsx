import { useQuery } from "@tanstack/react-query";
import { useRef, useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { refresh } from "@/kernel/cache/refresh";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { SelectField } from "@/kit/form/fields";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { passTypes, type PassType } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { createCredential, credentialsQuery, freshCredential } from "./credentials";
import { usePassSetup } from "./pass-setup";
import { PassTypeFields } from "./PassTypeFields";
import { SetupCard } from "./SetupCard";

export function PassTypesCard() {
  const { t, daysLabel, mealsLabel } = usePassesLabels();
  const list = useCollection(passTypes);
  const { zones } = usePassSetup();
  const question = useConfirm();
  const [edited, setEdited] = useState<PassType | "new">();

  async function remove(type: PassType) {
    const title = t("setup.deleteTitle", { name: type.name });
    const request = { title, message: t("setup.deleteTypeBody"), confirmLabel: t("actions.delete") };
    if (await question.confirm({ ...request, tone: "danger" })) void list.remove(type);
  }

  return (
    <SetupCard
      title={t("setup.types")}
      subtitle={t("setup.typesHint")}
      list={list}
      none={t("setup.noTypes")}
      add={t("setup.addType")}
      onAdd={() => setEdited("new")}
      onEdit={setEdited}
      menuOf={(type) => [
        { label: t("actions.edit"), onClick: () => setEdited(type) },
        { label: t("actions.delete"), variant: "danger", onClick: () => void remove(type) },
      ]}
      columns={[
        { key: "name", title: t("fields.name"), sortable: true, isPrimaryTextColor: true },
        {
          key: "zones",
          title: t("fields.zones"),
          width: "minmax(180px, 2fr)",
          value: ({ access }) =>
            zones.flatMap(({ id, name }) => (access.zone_ids.includes(Number(id)) ? name : [])).join(", ") || "—",
        },
        { key: "days", title: t("fields.days"), value: ({ access }) => daysLabel(access.valid_dates) },
        { key: "meals", title: t("badges.meals"), value: ({ access }) => mealsLabel(access.meals_per_day) || "—" },
      ]}
    >
      {question.dialog}
      {edited && <PassTypeForm type={edited === "new" ? undefined : edited} onClose={() => setEdited(undefined)} />}
    </SetupCard>
  );
}

function PassTypeForm({ type, onClose }: { type: PassType | undefined; onClose: () => void }) {
  const { t } = usePassesLabels();
  const { eventId } = useWorkspace();
  const { rows, formOf } = useCollection(passTypes);
  const form = formOf(type);
  const credentials = useQuery(credentialsQuery(eventId)).data ?? [];
  const free = credentials.filter(({ id }) => !rows.some(({ credentialId }) => credentialId === id));
  /** Kept for the next try, should the type itself not be saved. */
  const made = useRef<string>(undefined);
  /** Passes name their type by its credential, so that each type needs one. */
  async function credentialFor({ credentialId, name }: PassType) {
    if (credentialId || made.current) return credentialId || made.current!;
    made.current = (await createCredential(eventId, { ...freshCredential, code: name.trim().toUpperCase() })).id;
    void refresh({ path: `event/${eventId}/credentials` });
    return made.current;
  }
  return (
    <FormDialog
      {...form}
      size="lg"
      title={t(type ? "setup.editType" : "setup.addType")}
      submitLabel={type ? undefined : t("setup.addType")}
      onSubmit={async (values, { changes }) => {
        const credentialId = await credentialFor(values);
        await form.onSubmit({ ...values, credentialId }, { changes: { ...changes, credentialId } });
        notifySuccess(t("setup.typeSaved", { name: values.name }));
      }}
      onClose={onClose}
    >
      <PassTypeFields />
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
