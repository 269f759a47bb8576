import { useState } from "react";
import { asset } from "../../asset";

/** The poster of an event or the logo of a brand, else the first letter of its name. */
export function SectionPicture({ name, imageURL }: { name: string; imageURL?: string | null }) {
  const [broken, setBroken] = useState<string>();
  if (imageURL && imageURL !== broken)
    return (
      <img
        src={asset(imageURL)}
        alt=""
        loading="lazy"
        onError={() => setBroken(imageURL)}
        className="tw:size-7 tw:shrink-0 tw:rounded-control tw:object-cover"
      />
    );
  return (
    <span
      aria-hidden
      className="tw:grid tw:size-7 tw:shrink-0 tw:place-items-center tw:rounded-control tw:bg-accent-soft tw:text-sm tw:font-semibold tw:text-accent-strong"
    >
      {Array.from(name)[0]?.toUpperCase()}
    </span>
  );
}
