import { useEffect, useImperativeHandle, useRef, useState, type ClipboardEvent, type ReactNode, type Ref } from "react";
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { Chip } from "../badges/Chip";
import { isComposingKey } from "../browser/composing";
import { cn } from "../cn";
import { FormControl } from "../form/FormControl";
import { addressWords, withoutNames } from "../values/email-address";
import { Input } from "./Input";
import { addTags, splitNames, type TagRules } from "./add-tags";

export interface TagsInputHandle {
  /** Adds what is typed, as the add button does; settles once `onChange` has. */
  commitPendingTag: () => Promise<unknown>;
}

export interface TagsInputProps extends Partial<TagRules> {
  value?: readonly string[] | null;
  onChange: (tags: string[]) => unknown;
  /** The typed text, where the caller holds it. */
  inputValue?: string;
  onInputChange?: (text: string) => void;
  onBlur?: () => void;
  emptyTagError?: string;
  error?: ReactNode;
  renderTag?: (tag: string) => ReactNode;
  renderTagSuffix?: (tag: string) => ReactNode;
  inputMaxLength?: number;
  /** Of more tags than this only the last are drawn, until all are asked for. */
  mostShown?: number;
  addOnBlur?: boolean;
  allowSpaces?: boolean;
  /** The keys that end a tag, by name: Enter, and the space unless `allowSpaces` is on. */
  addKeys?: readonly string[];
  /** Takes apart what is typed or pasted: at spaces and commas, or with `allowSpaces` at the commas of what is pasted. */
  split?: (text: string) => string[];
  placeholder?: string;
  addButtonLabel?: string;
  disabled?: boolean;
  id?: string;
  "aria-label"?: string;
  className?: string;
  ref?: Ref<TagsInputHandle>;
}

/**
 * A new tag moves what lies below the input. Where a press takes the focus away, it is added once that press has found its
 * target, and before the click is handled: a form's button sends the tag along.
 */
function afterAim(add: () => void): void {
  if (!document.body.matches(":active")) return add();
  let isAdded = false;
  const addOnce = () => {
    if (!isAdded) flushSync(add);
    isAdded = true;
    removeEventListener("click", onClick, true);
  };
  function onClick({ target }: MouseEvent): void {
    // Drawn in the middle of its click, a box or a radio button would lose what it has just become.
    if (target instanceof HTMLInputElement) setTimeout(addOnce);
    else addOnce();
  }
  addEventListener("click", onClick, true);
  // A press that ends elsewhere is no click.
  addEventListener("pointerup", () => setTimeout(addOnce, 50), { once: true, capture: true });
  return undefined;
}

export function TagsInput({
  value,
  onChange,
  inputValue,
  onInputChange,
  onBlur,
  normalizeTag = (text) => text.trim(),
  validateTag,
  emptyTagError,
  error,
  renderTag,
  renderTagSuffix,
  inputMaxLength,
  mostShown = Infinity,
  addOnBlur = false,
  allowSpaces = false,
  addKeys = allowSpaces ? ["Enter"] : ["Enter", " "],
  split = allowSpaces ? undefined : addressWords,
  placeholder,
  addButtonLabel,
  disabled = false,
  id,
  "aria-label": ariaLabel,
  className,
  ref,
}: TagsInputProps) {
  const { t } = useTranslation();
  const input = useRef<HTMLInputElement>(null);
  const [ownText, setOwnText] = useState("");
  const [refusal, setRefusal] = useState<string>();
  /** What joins the texts that a paste has left in the input. */
  const [joint, setJoint] = useState("");
  const [showsAll, setShowsAll] = useState(false);
  const text = inputValue ?? ownText;
  const tags = [...new Set((value ?? []).map((tag) => tag.trim()).filter(Boolean))];
  const shown = showsAll ? tags : tags.slice(-mostShown);

  function type(next: string): void {
    if (!next) setJoint("");
    setOwnText(next);
    setRefusal(undefined);
    onInputChange?.(next);
  }

  /** Keeps in the input what was refused, to be corrected. */
  function leave({ refused, refusal: objection }: ReturnType<typeof addTags>): void {
    const between = refused.some((each) => each.includes(",")) ? "; " : ", ";
    type(refused.join(between));
    setJoint(refused.length ? between : "");
    setRefusal(objection);
  }

  async function commitPendingTag(): Promise<unknown> {
    if (!normalizeTag(text)) return setRefusal(emptyTagError);
    const pieces = joint ? text.split(joint.trim()) : split?.(text);
    const typed = pieces?.length ? pieces : [text];
    const added = addTags(tags, typed, { normalizeTag, validateTag });
    if (joint || typed.length > 1) leave(added);
    else if (added.refusal) return setRefusal(added.refusal);
    else type("");
    return added.tags.length > tags.length ? onChange(added.tags) : undefined;
  }
  useImperativeHandle(ref, () => ({ commitPendingTag }));
  const commit = useRef<() => Promise<unknown>>(undefined);
  useEffect(() => {
    commit.current = commitPendingTag;
  });

  function paste(event: ClipboardEvent): void {
    const copied = event.clipboardData.getData("text");
    const pasted = withoutNames(copied);
    const pieces = split?.(pasted) ?? splitNames(pasted);
    if (pieces.length < 2 && pasted === copied) return;
    event.preventDefault();
    const added = addTags(tags, pieces, { normalizeTag, validateTag });
    leave(added);
    onChange(added.tags);
  }

  return (
    <div id={id && `${id}tags_root`} className={cn("tw:flex tw:min-w-0 tw:flex-col tw:gap-2", className)}>
      <FormControl error={refusal ?? error}>
        <div className="tw:flex tw:gap-2">
          <Input
            ref={input}
            id={id}
            aria-label={ariaLabel}
            data-values={tags.join(", ") || undefined}
            value={text}
            maxLength={inputMaxLength}
            placeholder={placeholder ?? t("enterValue")}
            disabled={disabled}
            autoComplete="off"
            onChange={(event) => type(event.target.value)}
            onPaste={paste}
            onKeyDown={(event) => {
              if (!addKeys.includes(event.key) || isComposingKey(event)) return;
              if (event.key === "Tab" && !text) return;
              event.preventDefault();
              void commitPendingTag();
            }}
            onBlur={() => {
              if (addOnBlur && text.trim()) afterAim(() => void commit.current?.());
              onBlur?.();
            }}
          />
          <Button
            variant="tertiary"
            disabled={disabled}
            className="tw:min-w-24 tw:shrink-0"
            // The input keeps the focus: leaving it would add the tag before the press does.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => void commitPendingTag()}
          >
            {addButtonLabel ?? t("add")}
          </Button>
        </div>
      </FormControl>
      {tags.length > 0 && (
        <ul className="tw:flex tw:flex-wrap tw:gap-1.5">
          {shown.map((tag) => (
            <li key={tag} className="tw:flex tw:max-w-full">
              <Chip
                text={tag}
                disabled={disabled}
                suffix={renderTagSuffix?.(tag)}
                onRemove={() => {
                  if (document.activeElement?.matches(":focus-visible")) input.current?.focus();
                  onChange(tags.filter((other) => other !== tag));
                }}
              >
                {renderTag?.(tag)}
              </Chip>
            </li>
          ))}
        </ul>
      )}
      {shown.length < tags.length && (
        <Button variant="ghost" size="xs" fitContent onClick={() => setShowsAll(true)}>
          {t("showAll")} ({tags.length})
        </Button>
      )}
    </div>
  );
}
