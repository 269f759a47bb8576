/*
 * Shows one draft in the list of artists being entered, with a button to select it and one to
 * remove it. It keeps no state: which draft is selected and which drafts exist belong to the
 * parent, which is told through onSelect and onRemove.
 */
import { Trash2 } from "lucide-react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { selectedAfterRemoval, type ArtistEntryDraft } from "./artist-drafts";

interface ArtistDraftListRowProps {
  draft: ArtistEntryDraft;
  index: number;
  selectedIndex: number;
  /** How many drafts there are. */
  count: number;
  /** The event's word for one, in lower case. */
  noun: string;
  /** Something in it must be mended before it can be added. */
  isWrong?: boolean;
  /**
   * Selecting goes by position and removing by id, since the positions of later drafts shift when
   * one is taken out.
   */
  onSelect: (index: number) => void;
  onRemove: (id: string) => void;
}

export function ArtistDraftListRow(props: ArtistDraftListRowProps) {
  const { draft, index, selectedIndex, count, noun, isWrong, onSelect, onRemove } = props;
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.several" });
  const isSelected = index === selectedIndex;
  // The two buttons are siblings because HTML allows no button inside another. Removing is
  // disabled for the only draft, so the list never becomes empty from here.
  return (
    <li className="tw:flex tw:items-center tw:gap-1">
      <button
        type="button"
        aria-pressed={isSelected}
        onClick={() => onSelect(index)}
        className={cn(
          "tw:flex tw:min-w-0 tw:grow tw:items-center tw:gap-2.5 tw:rounded-control tw:px-2.5 tw:py-2 tw:text-left",
          isSelected ? "tw:bg-accent-soft tw:text-accent-strong" : "tw:hover:bg-hover",
        )}
      >
        <span className="tw:grid tw:size-6 tw:shrink-0 tw:place-items-center tw:rounded-full tw:bg-sunken tw:text-xs tw:font-semibold tw:text-ink">
          {index + 1}
        </span>
        <span className="tw:truncate">{draft.name.trim() || t("unnamed", { noun })}</span>
        {isWrong && <Icon name="warning" size={14} title={t("wrong")} className="tw:ml-auto tw:text-danger" />}
      </button>
      <Button
        variant="transparent"
        size="icon"
        aria-label={t("removeOne", { noun })}
        disabled={count === 1}
        startIcon={<Trash2 size={16} />}
        onClick={() => {
          onRemove(draft.id);
          // The index and count are still those from before the removal: taking out the second of
          // three drafts passes index 1 and count 3. selectedAfterRemoval has to be given these
          // old numbers.
          onSelect(selectedAfterRemoval(selectedIndex, index, count));
        }}
      />
    </li>
  );
}
