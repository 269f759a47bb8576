import { useState, type ReactNode } from "react";
import { asset } from "@/kernel/asset";
import { cn } from "@/kit/cn";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { toSafeAddress, toWebAddress } from "@/kit/values/web-address";

interface MediaPictureProps {
  /** The first of these that there is. */
  from: (string | null | undefined)[];
  /** Stands where there is no picture. */
  fallback?: ReactNode;
  className?: string;
}

/** A post's picture, as its network serves it. Such addresses run out. */
export function MediaPicture({ from, fallback, className }: MediaPictureProps) {
  const [broken, setBroken] = useState<string>();
  const address = toSafeAddress(asset(from.find(Boolean)));
  const box = cn("tw:block tw:w-full tw:rounded-control tw:bg-sunken", className);
  if (address && address !== broken)
    return (
      <img
        src={address}
        alt=""
        loading="lazy"
        onError={() => setBroken(address)}
        className={cn(box, "tw:object-cover")}
      />
    );
  return (
    <span className={cn(box, "tw:grid tw:place-items-center tw:p-2 tw:text-center tw:text-sm tw:text-ink-soft")}>
      {fallback}
    </span>
  );
}

/** Leads to a post on its network. Other addresses than web addresses aren't offered. */
export function PostLink({ address, children }: { address: string | null | undefined; children: ReactNode }) {
  const safe = toWebAddress(address);
  return (
    safe && (
      <a
        href={safe}
        target="_blank"
        rel="noopener noreferrer"
        className="tw:link tw:touch-area tw:self-start tw:text-sm"
      >
        {children}
      </a>
    )
  );
}

interface MediaCardProps {
  picture: ReactNode;
  caption?: ReactNode;
  note?: ReactNode;
  figures: [label: string, value: string][];
  link: ReactNode;
}

/** One of a grid of posts, with what it has reached. */
export function MediaCard({ picture, caption, note, figures, link }: MediaCardProps) {
  return (
    <li className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
      {picture}
      {caption && <p className="tw:m-0 tw:line-clamp-2 tw:wrap-anywhere">{caption}</p>}
      {note && <p className="tw:m-0 tw:text-xs tw:text-ink-faint">{note}</p>}
      <DefinitionList layout="rows" className="tw:text-sm tw:*:py-1">
        {figures.map(([label, value]) => (
          <DefinitionItem key={label} label={label}>
            {value}
          </DefinitionItem>
        ))}
      </DefinitionList>
      {link}
    </li>
  );
}

export const MEDIA_GRID = "tw:grid tw:grid-cols-2 tw:gap-4 tw:md:grid-cols-3 tw:xl:grid-cols-6";
