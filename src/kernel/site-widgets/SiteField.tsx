import { TextField, type TextFieldProps } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { completeAddress } from "@/kit/values/web-address";

/** The address of a website, which may be typed without its scheme. */
export function SiteField(props: TextFieldProps) {
  const { set } = useForm();
  return (
    <TextField inputMode="url" {...props} onBlur={({ target }) => set(props.name, completeAddress(target.value))} />
  );
}
