/*
 * Supplies the pieces for a grid of posts: a card with picture, texts and figures, a link out to
 * the post, and the grid's classes. The card takes finished nodes and formatted strings, so
 * loading and formatting stay with its callers.
 */
import type { ReactNode } from "react";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { toWebAddress } from "@/kit/values/web-address";

/** Leads to a post on its network. Other addresses than web addresses aren't offered. */
export function PostLink({ address, children }: { address: string | null | undefined; children: ReactNode }) {
  // Where this gives nothing usable, the component renders no link at all, so callers can pass a
  // missing address as it is.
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
  /**
   * Labels double as React keys, so they must differ within one card.
   */
  figures: [label: string, value: string][];
  link: ReactNode;
}

/** One of a grid of posts, with what it has reached. */
export function MediaCard({ picture, caption, note, figures, link }: MediaCardProps) {
  return (
    <li className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
      {picture}
      {caption && <p className="tw:line-clamp-2 tw:wrap-anywhere">{caption}</p>}
      {note && <p className="tw:text-xs tw:text-ink-faint">{note}</p>}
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

/**
 * For the list element around the cards: two columns, three from `md` and six from `xl`.
 */
export const MEDIA_GRID = "tw:grid tw:grid-cols-2 tw:gap-4 tw:md:grid-cols-3 tw:xl:grid-cols-6";
