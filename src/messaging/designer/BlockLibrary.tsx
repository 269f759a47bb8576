/*
 * Shows the block types as grouped tiles that can be clicked or dragged into a design. A fixed
 * table sets the groups, their order and the icons, while names and descriptions come from the
 * translations under the same keys. Clicking passes the type to onAdd, and dragging is left to the
 * props that dragSource returns for it. The component keeps no state of its own.
 */
import {
  CalendarDays,
  Columns2,
  Heading,
  ImageIcon,
  Minus,
  MousePointerClick,
  MoveVertical,
  PanelBottom,
  Share2,
  SquareDashed,
  Ticket,
  Type,
  type LucideIcon,
} from "lucide-react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import type { BlockType } from "../design-document";
import type { BlockDrag } from "./useBlockDrag";

/**
 * The order here is the order on screen. Each group and type key is also part of a translation
 * key, so a new entry needs its texts too. A block type left out gets no tile, and the compiler
 * won't point that out.
 */
const GROUPS: Record<string, Partial<Record<BlockType, LucideIcon>>> = {
  basics: { heading: Heading, text: Type, button: MousePointerClick, image: ImageIcon },
  layout: { columns: Columns2, divider: Minus, spacer: MoveVertical, content: SquareDashed },
  event: { event_card: CalendarDays, ticket_cta: Ticket },
  brand: { social: Share2, footer: PanelBottom },
};

interface BlockLibraryProps {
  /**
   * When false, the tiles are disabled and also don't get their drag props, so neither way of
   * adding is left.
   */
  canAdd: boolean;
  onAdd: (type: BlockType) => void;
  dragSource: BlockDrag["source"];
  /**
   * With one column, each tile also shows its description, which otherwise appears only as its
   * title.
   */
  columns?: 1 | 2;
  hiddenTypes?: BlockType[];
}

export function BlockLibrary({ canAdd, onAdd, dragSource, columns = 2, hiddenTypes = [] }: BlockLibraryProps) {
  const { t } = useTranslation("emailDesigner");
  return Object.entries(GROUPS).map(([group, icons]) => {
    const tiles = (Object.entries(icons) as [BlockType, LucideIcon][]).filter(([type]) => !hiddenTypes.includes(type));
    // A group whose types are all hidden goes entirely, so no legend is left without tiles.
    if (tiles.length === 0) return null;
    return (
      <fieldset key={group} className="tw:min-w-0">
        <legend className="tw:mb-1.5 tw:text-xs tw:font-medium tw:text-ink-soft">{t(`library.groups.${group}`)}</legend>
        <div className={cn("tw:grid tw:gap-1.5", columns === 2 && "tw:grid-cols-2")}>
          {tiles.map(([type, Icon]) => (
            <button
              key={type}
              type="button"
              disabled={!canAdd}
              title={t(`blocks.${type}.description`)}
              aria-label={t("library.addBlock", { block: t(`blocks.${type}.name`) })}
              onClick={() => onAdd(type)}
              {...(canAdd && dragSource({ type }))}
              className={cn(
                "tw:flex tw:items-center tw:rounded-control tw:border tw:border-line tw:bg-surface tw:wrap-normal tw:text-ink tw:enabled:cursor-grab tw:enabled:hover:bg-hover tw:disabled:text-ink-disabled",
                columns === 2
                  ? "tw:flex-col tw:gap-1 tw:px-1 tw:py-2.5 tw:text-xs"
                  : "tw:gap-3 tw:p-2.5 tw:text-left tw:text-sm",
              )}
            >
              <Icon size={18} aria-hidden className="tw:shrink-0" />
              <span>
                {t(`blocks.${type}.name`)}
                {columns === 1 && (
                  <span className="tw:block tw:text-xs tw:text-ink-soft">{t(`blocks.${type}.description`)}</span>
                )}
              </span>
            </button>
          ))}
        </div>
      </fieldset>
    );
  });
}
