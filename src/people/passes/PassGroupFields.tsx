import { MomentField } from "@/artists/MomentField";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import type { PassGroup } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { usePassSetup } from "./pass-setup";

/** What the passes of a group share: their type, how many there may be, and until when they can be named. */
export function PassGroupFields({ named = 0 }: Partial<Pick<PassGroup, "named">>) {
  const { t } = usePassesLabels();
  const { typeOptions } = usePassSetup();
  return (
    <>
      <SelectField
        name="credentialId"
        label={t(named ? "fields.typeOfNew" : "fields.type")}
        options={typeOptions}
        isClearable
      />
      <FieldRow>
        <NumberField name="quota" label={t("groups.quota")} hint={t("groups.quotaHint")} min={1} />
        <MomentField isEnd name="cutoffAt" label={t("groups.cutoff")} />
      </FieldRow>
    </>
  );
}
