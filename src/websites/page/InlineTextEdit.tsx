/*
 * Shows a text as a button that turns into a field when clicked, and back again when the edit
 * ends. `draft` holds both the words and the state: undefined means that no edit is open. Enter,
 * Escape and leaving the field all end in `finish`, which acts once per edit and reports only a
 * changed text. Clicks and keys are kept from the elements around it.
 */
import { useLayoutEffect, useRef, useState, type CSSProperties, type KeyboardEvent } from "react";
import { isComposingKey } from "@/kit/browser/composing";
import { useHeldTab } from "@/kit/browser/useHeldTab";
import { labelled } from "@/kit/values/labelled";

interface InlineTextEditProps {
  value: string;
  placeholder: string;
  "aria-label": string;
  style?: CSSProperties;
  /** For the placeholder. */
  emptyStyle?: CSSProperties;
  /** "dark" on dark sections. */
  tone?: "light" | "dark";
  multiline?: boolean;
  disabled?: boolean;
  onCommit: (text: string) => void;
}

const FAINT = { opacity: 0.4 };

/** A text that is edited where it stands. */
export function InlineTextEdit(props: InlineTextEditProps) {
  const { value, placeholder, style, emptyStyle = FAINT, tone = "light", multiline, disabled, onCommit } = props;
  const [draft, setDraft] = useState<string>();
  // One ref serves both the input and the textarea, hence the combined type.
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  // A ref and not state, because it must count at once: if the field loses focus as Escape closes
  // it, `onBlur` calls `finish(true)` and would save what was just dropped.
  const isFinished = useRef(true);
  /** What the user began with. Once a colleague has changed that, it is saved as a change of this, and not of theirs. */
  const begun = useRef({ value, onCommit });
  const endedByKey = useRef(false);
  const isEditing = draft !== undefined;
  // Spaces at the ends don't count as a change: "Hi " against "Hi" holds nothing.
  useHeldTab(isEditing && draft.trim() !== value.trim());

  useLayoutEffect(() => {
    // The keyboard goes on from where the text stands.
    if (!isEditing && endedByKey.current) button.current?.focus();
    // Cleared on each switch, so an edit that ends by a click elsewhere doesn't pull the focus
    // back. When the field has just closed, its ref is null and the two calls below do nothing.
    endedByKey.current = false;
    field.current?.focus();
    field.current?.select();
  }, [isEditing]);

  function finish(isKept: boolean) {
    if (isFinished.current) return;
    isFinished.current = true;
    const text = draft?.trim() ?? "";
    setDraft(undefined);
    // Compared with the value at the start, not the current one. An emptied field is a change like
    // any other and is reported as "".
    if (!isKept || text === begun.current.value.trim()) return;
    // If the edit began with "A" and a colleague has made it "B" meanwhile, "C" goes to the
    // `onCommit` from the moment of the click. Otherwise the latest one is called.
    (value === begun.current.value ? onCommit : begun.current.onCommit)(text);
  }
  function onKeyDown(event: KeyboardEvent) {
    event.stopPropagation();
    // While an input method is composing, Enter picks a word and Escape drops it, so neither may
    // end the edit.
    if (isComposingKey(event)) return;
    // In a multiline field Enter starts a new line, so there the text is kept by leaving the
    // field. Escape discards in both.
    if (event.key === "Escape" || (event.key === "Enter" && !multiline)) {
      event.preventDefault();
      endedByKey.current = true;
      finish(event.key === "Enter");
    }
  }

  if (!isEditing)
    return (
      <button
        ref={button}
        type="button"
        aria-label={labelled(props["aria-label"], value || placeholder)}
        disabled={disabled}
        className="ksw-edit"
        style={value ? style : { ...style, ...emptyStyle }}
        onKeyDown={(event) => event.stopPropagation()}
        onClick={(event) => {
          event.stopPropagation();
          isFinished.current = false;
          begun.current = { value, onCommit };
          setDraft(value);
        }}
      >
        {value || placeholder}
      </button>
    );

  const shared = {
    ref: field,
    value: draft,
    placeholder,
    "aria-label": props["aria-label"],
    className: "ksw-edit-field",
    style: { ...style, color: tone === "dark" ? "#fff" : "#000" },
    onChange: ({ target }: { target: { value: string } }) => setDraft(target.value),
    onBlur: () => finish(true),
    onClick: (event: { stopPropagation: () => void }) => event.stopPropagation(),
    onKeyDown,
  };
  return multiline ? <textarea rows={2} {...shared} /> : <input {...shared} />;
}
