import { useEffect, useEffectEvent, useRef } from "react";
import { slugify } from "../values/slug";

interface AutoSlug {
  value: string;
  suggestion?: string | null;
  separator: string;
  onChange: (slug: string) => void;
}

/** Lets a slug follow its suggestion until the returned function is called. A slug that was there at first stays. */
export function useAutoSlug({ value, suggestion, separator, onChange }: AutoSlug): () => void {
  const isEdited = useRef(false);
  const followed = useRef(value ? suggestion : undefined);

  const follow = useEffectEvent((text: string) => {
    const slug = slugify(text, separator);
    if (slug !== value) onChange(slug);
  });
  useEffect(() => {
    if (isEdited.current || suggestion == null || suggestion === followed.current) return;
    followed.current = suggestion;
    follow(suggestion);
  }, [suggestion]);

  return () => {
    isEdited.current = true;
  };
}
