import { useTranslation } from "react-i18next";
import { AuthForm } from "@/auth/form/AuthForm";
import { TextField } from "@/auth/form/fields";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FormField } from "@/kit/form/FormField";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { FormButtons } from "../FormButtons";
import { TOKEN_LIFETIMES_IN_DAYS } from "./token-service";

interface Props {
  isOpen: boolean;
  onCreate: (values: { name: string; days: number }) => Promise<unknown>;
  onClose: () => void;
}

export function NewTokenDialog({ isOpen, onCreate, onClose }: Props) {
  const { t } = useTranslation("auth");
  const lifetimes = TOKEN_LIFETIMES_IN_DAYS.map((days) => ({ value: days, label: t("pat.days", { count: days }) }));
  return (
    <BaseModal isOpen={isOpen} onClose={onClose} destroyOnClose size="sm" title={t("pat.new")}>
      <AuthForm
        initialValues={{ name: "", days: 90 }}
        validate={({ name }) => ({ name: name.trim() ? undefined : t("pat.nameRequired") })}
        onSubmit={onCreate}
      >
        <TextField
          data-autofocus
          name="name"
          label={t("pat.name")}
          hint={t("pat.nameHint")}
          maxLength={80}
          autoComplete="off"
        />
        <FormField<number> name="days" label={<span>{t("pat.lifetime")}</span>}>
          {({ field, helpers }) => (
            <SegmentedSwitch
              isFullWidth
              ariaLabel={t("pat.lifetime")}
              options={lifetimes}
              value={field.value}
              onChange={(days) => void helpers.setValue(days)}
            />
          )}
        </FormField>
        <FormButtons submitLabel={t("pat.create")} onCancel={onClose} className="tw:justify-end" />
      </AuthForm>
    </BaseModal>
  );
}
