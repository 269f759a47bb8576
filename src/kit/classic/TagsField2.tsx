/*
 * Draws the tags on offer in their given order, as chips when chosen and as buttons when not. A
 * press updates the field's own state and reports the full new list through `onChange`. The field
 * therefore works without a parent that feeds the choice back, yet takes over `value` whenever its
 * contents change.
 */
import { Plus } from "lucide-react";
import { useState, type ReactNode } from "react";
import { FormControl } from "../FormControl";
import { TagChip } from "../tags/TagChip";
import { unchanged } from "./field-binding";

export interface TagsField2Props {
  /** Every tag on offer. */
  tags: readonly string[];
  value?: readonly string[];
  label?: ReactNode;
  /** The text that a tag shows. */
  normalizer?: (tag: string) => string;
  containerClassName?: string;
  onChange?: (tags: string[]) => void;
}

/** A choice among given tags: a press adds one, its cross removes it. */
export function TagsField2({
  tags,
  value = [],
  label,
  normalizer = unchanged,
  containerClassName,
  onChange,
}: TagsField2Props) {
  // Compared as text because `value` may be a fresh array on every render, as its default is;
  // comparing references would then set state without end.
  const given = JSON.stringify(value);
  const [own, setOwn] = useState({ given, chosen: value });
  // Setting state while rendering makes React drop this pass and render again at once, so the
  // outdated choice isn't painted.
  if (own.given !== given) setOwn({ given, chosen: value });
  const { chosen } = own;

  function change(next: string[]): void {
    // Keeps the current `given`, so a later render with an unchanged `value` doesn't undo the
    // press.
    setOwn({ given, chosen: next });
    onChange?.(next);
  }

  return (
    <FormControl label={label} className={containerClassName}>
      <ul className="tw:flex tw:flex-wrap tw:gap-1.5">
        {tags.map((tag) =>
          chosen.includes(tag) ? (
            <TagChip
              key={tag}
              tag={normalizer(tag)}
              className="tw:border-accent-line tw:bg-accent-soft tw:text-accent-strong"
              onRemove={() => change(chosen.filter((other) => other !== tag))}
            />
          ) : (
            <li key={tag}>
              <button
                type="button"
                onClick={() => change([...chosen, tag])}
                className="tw:flex tw:h-7 tw:items-center tw:gap-2 tw:rounded-full tw:border tw:border-line-strong tw:bg-surface tw:pr-2 tw:pl-2.5 tw:text-sm tw:text-ink-soft tw:hover:bg-hover"
              >
                {normalizer(tag)}
                <Plus aria-hidden size={12} />
              </button>
            </li>
          ),
        )}
      </ul>
    </FormControl>
  );
}
