/*
 * Draws a list of blocks as cards, each with its name, nights, status and a button that passes the
 * block's id to the caller. BlockFill adds the progress bar, the counts and the lines on rate,
 * release and warnings. It is exported apart from the cards, needs nothing but the block, and
 * leaves the rules on audience and free nights to isForBuyers and freeIn.
 */
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { hotelBlocksWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { labelled } from "@/kit/values/labelled";
import { freeIn, isForBuyers, type HotelBlock } from "./hotel-blocks";
import { useHotelBlockFormat } from "./useHotelBlockFormat";

interface HotelBlockCardsProps {
  blocks: HotelBlock[];
  onOpen: (id: string) => void;
  /**
   * Set for one list on a page, so that the tour's anchor sits on a single card: the first of that
   * list.
   */
  firstIsTourStop?: boolean;
}

/** How full each block is, and until when it is held. */
export function HotelBlockCards({ blocks, onOpen, firstIsTourStop }: HotelBlockCardsProps) {
  const { t, blockName, nights } = useHotelBlockFormat();
  return (
    <ul className="tw:grid tw:gap-3 tw:xl:grid-cols-2">
      {blocks.map((block, place) => (
        <SurfaceCard
          as="li"
          key={block.id}
          data-walkthrough={firstIsTourStop && !place ? hotelBlocksWalkthrough.anchors.card : undefined}
          className="tw:flex tw:flex-col tw:gap-3"
        >
          <div className="tw:flex tw:items-start tw:justify-between tw:gap-3">
            <div className="tw:min-w-0 tw:wrap-anywhere">
              <h3 className="tw:text-base tw:font-semibold">{blockName(block)}</h3>
              <div className="tw:mt-1 tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1 tw:text-ink-soft">
                {nights(block)}
                <StatusBadge
                  size="small"
                  status={block.status}
                  texts="eventHotelBlocks:status"
                  exceptions={{ open: "success" }}
                />
              </div>
            </div>
            <Button
              size="sm"
              variant="tertiary"
              aria-label={labelled(t("actions.open"), blockName(block))}
              onClick={() => onOpen(block.id)}
            >
              {t("actions.open")}
            </Button>
          </div>
          <BlockFill block={block} />
        </SurfaceCard>
      ))}
    </ul>
  );
}

/** How much of a block is booked, what it costs, until when it is held, and what is wrong with it. */
export function BlockFill({ block }: { block: HotelBlock }) {
  const { t, rate, release, bookBy } = useHotelBlockFormat();
  // `over` comes with the block and is not worked out here from the other two. Any number but 0
  // turns the bar to its warning tone.
  const { held, pickedUp, over } = block.roomNights;
  const forBuyers = isForBuyers(block);
  // Warnings are matched by code, so a code that is not asked for below shows no text.
  const has = (code: string) => block.warnings.some((warning) => warning.code === code);
  const isAtRisk = block.release.risk !== "none";
  // The release date has one place at a time: among these quiet facts while there is no risk,
  // among the warnings otherwise. Buyers' blocks word it as a last day to book. Filtering drops
  // the `false` of a block at risk and an empty rate, so the joined line has no stray dots.
  const facts = [!isAtRisk && (forBuyers ? bookBy(block) : release(block)), rate(block)].filter(Boolean);
  // A removed room type hides the notice that it is not on sale, so a block with both codes shows
  // the first alone. Conditions that fail leave a falsy value, which flatMap turns into nothing.
  const warnings = [
    isAtRisk && release(block),
    has("over_block") && t("card.over", { count: over }),
    has("room_type_removed") ? t("warnings.room_type_removed") : has("not_on_sale") && t("warnings.not_on_sale"),
  ].flatMap((text) => text || []);
  // With 6 of 15 room nights booked the bar stands at 40. A block that holds none gets 0, as
  // dividing by zero would give no usable number. The booked count is passed under two names
  // because the two texts may call it differently, and a closed block reads 0 free through freeIn.
  return (
    <div className="tw:flex tw:flex-col tw:gap-1.5 tw:text-sm">
      <ProgressBar
        size="thin"
        hasDotAtZero={false}
        value={held ? (100 * pickedUp) / held : 0}
        tone={over ? "warning" : "peach"}
        ariaLabel={t("howFilled")}
      />
      <span>
        {t(forBuyers ? "buyers.card.booked" : "card.filled", {
          filled: pickedUp,
          booked: pickedUp,
          held,
          left: freeIn(block),
        })}
      </span>
      {facts.length > 0 && <span className="tw:text-ink-soft">{facts.join(" · ")}</span>}
      {warnings.map((text) => (
        <span key={text} className="tw:flex tw:items-start tw:gap-1.5">
          <Icon name="warning" size={16} className="tw:mt-0.5 tw:text-caution" />
          {text}
        </span>
      ))}
    </div>
  );
}
