import { useEffect, useEffectEvent, useRef } from "react";
import { slugify } from "../values/slug";

interface AutoSlug {
  value: string;
  suggestion?: string | null;
  separator: string;
  onChange: (slug: string) => void;
}

/** Lets a slug follow its suggestion until the returned function is called, or while it is another one already. */
export function useAutoSlug({ value, suggestion, separator, onChange }: AutoSlug): () => void {
  const isEdited = useRef(false);
  // All of them, for a form may refuse one that is too long and keep the one before.
  const suggested = useRef(new Set([""]));

  const follow = useEffectEvent((slug: string) => {
    const isOwn = isEdited.current || !suggested.current.has(value);
    suggested.current.add(slug);
    if (!isOwn && slug !== value) onChange(slug);
  });
  useEffect(() => {
    if (suggestion != null) follow(slugify(suggestion, separator));
  }, [suggestion, separator]);

  return () => {
    isEdited.current = true;
  };
}
