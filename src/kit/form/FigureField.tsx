import { useEffect, useState } from "react";
import { Input } from "../inputs/Input";
import { Field, splitField } from "./Field";
import { useFirstFocus, type InputFieldProps } from "./TextField";

type Props = InputFieldProps<number | null> & {
  /** The number that a text stands for, or null. */
  read: (text: string) => number | null;
  write: (value: number) => string;
  /** Said of a text that is no number. */
  unreadable: string;
};

/** Takes a text that was no number until something else changed, as 12.50 is none in yen but one in euros. */
function ReadAgain({ value, set }: { value: number; set: (value: number) => void }) {
  useEffect(() => set(value));
  return null;
}

/** The ground of number and money fields: the form holds a number (null when empty), the input what was typed. */
export function FigureField(props: Props) {
  const [frame, { read, write, unreadable, isFirst, onBlur, ...input }] = splitField<number | null, Props>(props);
  const element = useFirstFocus<HTMLInputElement>(isFirst);
  const [typed, setTyped] = useState<string>();
  const valueOf = (text: string) => (text.trim() ? (read(text) ?? Number.NaN) : null);
  function textOf(value: number | null) {
    if (typed !== undefined && (Number.isNaN(value) || Object.is(valueOf(typed), value))) return typed;
    return value === null || Number.isNaN(value) ? "" : write(value);
  }
  return (
    <Field {...frame} check={(value) => (Number.isNaN(value) ? unreadable : frame.check?.(value))}>
      {({ id, value = null, set, leave }) => (
        <>
          <Input
            autoComplete="off"
            inputMode="decimal"
            {...input}
            ref={element}
            id={id}
            name={frame.name}
            value={textOf(value)}
            onChange={({ target }) => {
              setTyped(target.value);
              set(valueOf(target.value));
            }}
            onBlur={(event) => {
              leave();
              onBlur?.(event);
            }}
          />
          {typed && Number.isNaN(value) && read(typed) !== null && <ReadAgain value={read(typed)!} set={set} />}
        </>
      )}
    </Field>
  );
}
