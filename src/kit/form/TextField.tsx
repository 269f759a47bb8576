import { useEffect, useRef } from "react";
import { cleanedTyping } from "../inputs/cleaned-typing";
import { Input, type InputProps } from "../inputs/Input";
import { Field, splitField, type FieldProps } from "./Field";

export type InputFieldProps<Value> = FieldProps<Value> &
  Omit<InputProps, keyof FieldProps<Value> | "value" | "ref"> & {
    /** Takes the focus when its page or dialog opens; what it holds is typed over. */
    isFirst?: boolean;
  };

export type TextFieldProps = InputFieldProps<string> & {
  /** Tidies what is typed or pasted. */
  clean?: (text: string) => string;
};

/** Focuses an input once it is there: a form may arrive after its dialog has opened. */
export function useFirstFocus<Element extends HTMLElement>(isFirst?: boolean) {
  const element = useRef<Element>(null);
  useEffect(() => {
    if (!isFirst) return;
    element.current?.focus();
    // As after Tab, or what is typed at once would join the old text.
    if (element.current instanceof HTMLInputElement) element.current.select();
  }, [isFirst]);
  return element;
}

export function TextField(props: TextFieldProps) {
  const [frame, { isFirst, clean, onBlur, ...input }] = splitField<string, TextFieldProps>(props);
  const element = useFirstFocus<HTMLInputElement>(isFirst);
  return (
    <Field {...frame}>
      {({ id, value, set, leave }) => (
        <Input
          autoComplete="off"
          {...input}
          ref={element}
          id={id}
          name={frame.name}
          value={value ?? ""}
          {...cleanedTyping(clean ?? ((text) => text), set)}
          onBlur={(event) => {
            leave();
            onBlur?.(event);
          }}
        />
      )}
    </Field>
  );
}
