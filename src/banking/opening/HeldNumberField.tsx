import { useTranslation } from "react-i18next";
import { Field, type FieldProps } from "@/kit/form/Field";
import { useField } from "@/kit/form/useForm";
import { Input } from "@/kit/inputs/Input";
import { isOnFile } from "./profile-values";

interface Props extends Omit<FieldProps<string>, "hint"> {
  inputMode?: "numeric";
}

/** A registration, tax or identity number. Of one on file there is only the mask, so it is typed anew or left alone. */
export function HeldNumberField({ inputMode, ...frame }: Props) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile.fields" });
  const number = useField<string>(frame.name).value ?? "";
  const isHeld = isOnFile(number);
  return (
    <Field<string> {...frame} hint={isHeld && t("numberOnFile")}>
      {({ id, set, leave }) => (
        <Input
          id={id}
          name={frame.name}
          autoComplete="off"
          inputMode={inputMode}
          placeholder={isHeld ? number : undefined}
          value={isHeld ? "" : number}
          onChange={({ target }) => set(target.value.replaceAll(/[•*]/g, ""))}
          onBlur={leave}
        />
      )}
    </Field>
  );
}
