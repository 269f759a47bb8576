/*
 * Asks for the name and lifetime of a new token in a form dialog. The dialog keeps no state of its
 * own: the caller decides when it is open, and the form's values go to `onCreate` as they are,
 * with `days` as a number.
 */
import { useTranslation } from "react-i18next";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { TextField } from "@/kit/form/TextField";
import { Field } from "@/kit/form/Field";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TOKEN_LIFETIMES_IN_DAYS } from "./token-service";

interface Props {
  isOpen: boolean;
  onCreate: (values: { name: string; days: number }) => Promise<unknown>;
  onClose: () => void;
}

export function NewTokenDialog({ isOpen, onCreate, onClose }: Props) {
  const { t } = useTranslation("auth");
  // The form starts with 90 days, so 90 has to stay among these lifetimes; otherwise no option
  // would match the initial value.
  const lifetimes = TOKEN_LIFETIMES_IN_DAYS.map((days) => ({ value: days, label: t("pat.days", { count: days }) }));
  return (
    <FormDialog
      isOpen={isOpen}
      size="sm"
      title={t("pat.new")}
      submitLabel={t("pat.create")}
      initialValues={{ name: "", days: 90 }}
      onSubmit={onCreate}
      onClose={onClose}
    >
      <TextField
        isFirst
        required={t("pat.nameRequired")}
        name="name"
        label={t("pat.name")}
        hint={t("pat.nameHint")}
        maxLength={80}
      />
      <Field<number> name="days" label={<span>{t("pat.lifetime")}</span>}>
        {(field) => (
          <SegmentedSwitch
            isFullWidth
            ariaLabel={t("pat.lifetime")}
            options={lifetimes}
            value={field.value}
            onChange={field.set}
          />
        )}
      </Field>
    </FormDialog>
  );
}
