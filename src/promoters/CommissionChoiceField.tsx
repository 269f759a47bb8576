import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { id, record, text } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { SelectField } from "@/kit/form/fields";

/** Whose library of commission structures is meant. */
export interface CommissionTenant {
  scope: "brand" | "event";
  id: string;
}

const StructureName = record({ id, name: text });

/** What a promoter is given. The form holds "default", "none", or "structure:" and an id. */
export function CommissionChoiceField({ name, tenant }: { name: string; tenant: CommissionTenant }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "approval" });
  const path = `${tenant.scope}s/${tenant.id}/commission-structures`;
  const structures = useQuery(listQuery({ path, params: { status: "active", per_page: 100 }, of: StructureName }));
  return (
    <SelectField
      name={name}
      label={t("label")}
      hint={t(structures.isError ? "loadFailed" : "hint")}
      isLoading={structures.isLoading}
      options={[
        { value: "default", label: t("default") },
        { value: "none", label: t("none") },
        ...(structures.data ?? []).map((structure) => ({ value: `structure:${structure.id}`, label: structure.name })),
      ]}
    />
  );
}
