/*
 * Draws a fixed set of tags as chips and lets the user switch each one on or off. The component
 * keeps its own copy of the choice, so a press shows at once even if the parent never feeds
 * `value` back. Each change updates that copy and then reports the whole new list; a `value` with
 * different content replaces the copy.
 */
import { Plus } from "lucide-react";
import { useState, type ReactNode } from "react";
import { Chip } from "../../badges/Chip";
import { FormControl } from "../../form/FormControl";
import { unchanged } from "./field-binding";

interface TagsField2Props {
  /** Every tag on offer. */
  tags: readonly string[];
  /**
   * A tag in here that `tags` lacks is not drawn, yet it stays in the lists that `onChange` gets.
   */
  value?: readonly string[];
  label?: ReactNode;
  /** The text that a tag shows. */
  normalizer?: (tag: string) => string;
  containerClassName?: string;
  /**
   * Gets the full list, with a newly pressed tag at its end, not in the order of `tags`.
   */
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
  // Compared as text because the default `[]` and inline arrays are new objects on every render;
  // comparing by identity would reset the choice each time and never settle. Order counts:
  // ["a","b"] and ["b","a"] differ.
  const given = JSON.stringify(value);
  const [own, setOwn] = useState({ given, chosen: value });
  // Setting state while rendering makes React start over before it draws the children. The second
  // pass finds equal texts and stops.
  if (own.given !== given) setOwn({ given, chosen: value });
  const { chosen } = own;

  // `given` stays the text of the prop, so the choice holds until the prop's content changes. With
  // `value` ["a"], pressing b stores ["a","b"] under the text of ["a"]; if the parent then passes
  // ["a","b"], the copy is replaced by the same content.
  function change(next: string[]): void {
    setOwn({ given, chosen: next });
    onChange?.(next);
  }

  return (
    <FormControl label={label} className={containerClassName}>
      <ul className="tw:flex tw:flex-wrap tw:gap-1.5">
        {tags.map((tag) => (
          <li key={tag} className="tw:flex tw:max-w-full">
            {chosen.includes(tag) ? (
              <Chip
                isSelected
                text={normalizer(tag)}
                onRemove={() => change(chosen.filter((other) => other !== tag))}
              />
            ) : (
              <Chip
                text={normalizer(tag)}
                suffix={<Plus aria-hidden size={12} />}
                onPress={() => change([...chosen, tag])}
              />
            )}
          </li>
        ))}
      </ul>
    </FormControl>
  );
}
