/*
 * Lists the blocks of a design in order and lets the user select, arrange, copy, remove and add
 * them. The parent owns both the blocks and the selection; actions on a block go back by its id,
 * and a new one by its type. The parent also passes the editor for the selected block as
 * `children`, which appears inside that block's row. One block type, the ticket, is treated apart:
 * it can be moved, but not copied or removed, and not added while there is one.
 */
import type { TFunction } from "i18next";
import { useId, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FormControl } from "@/kit/form/FormControl";
import { Select } from "@/kit/select/Select";
import { BLOCK_TYPES, LIMITS, plainTextOf, type BlockType, type TicketDesignBlock } from "../design-document";
import { ListItem } from "./ListItem";

/**
 * Gives the small line under a block's name, so that blocks of the same type can be told apart.
 * Sponsors show their source or the number of their logos; text is reduced to plain words. Ticket,
 * image, line and space blocks get an empty string.
 */
function describeDesignBlock({ type, data }: TicketDesignBlock, t: TFunction): string {
  if (type === "sponsors")
    return data.source === "event"
      ? t("sponsors.sourceEvent")
      : t("blocks.sponsors.count", { count: data.logos.length });
  if (type === "text") return plainTextOf(data.html);
  if (type === "heading") return data.text;
  return type === "header" ? data.title : "";
}

interface Props {
  blocks: TicketDesignBlock[];
  selectedId?: string;
  onSelect: (id: string) => void;
  onMove: (id: string, step: -1 | 1) => void;
  onDuplicate: (id: string) => void;
  onRemove: (id: string) => void;
  onAdd: (type: BlockType) => void;
  /** Stands in the selected block. */
  children?: ReactNode;
}

export function DesignBlockList({
  blocks,
  selectedId,
  onSelect,
  onMove,
  onDuplicate,
  onRemove,
  onAdd,
  children,
}: Props) {
  const { t } = useTranslation("ticketDesigner");
  const adderId = useId();
  // Counts a list beyond the limit as full too. It disables the select below as well as the copy
  // button in each row, since a copy adds a block just as the select does.
  const isFull = blocks.length >= LIMITS.blocks;
  // A second ticket could never be removed again.
  const hasTicket = blocks.some(({ type }) => type === "ticket");
  return (
    <>
      <ol aria-label={t("blocks.listLabel")} className="tw:flex tw:flex-col tw:gap-2">
        {blocks.map((block, index) => {
          const { id, type } = block;
          const name = t(`blocks.${type}.name`);
          // Without a `selectedId` no row matches, and `children` isn't shown anywhere.
          const isSelected = id === selectedId;
          // For a ticket the spread adds neither `onCopy` nor `onRemove`, and `ListItem` then
          // leaves blank spaces where those buttons would stand. In the head, the button's `after`
          // layer covers the whole box, so a click on the description selects the block too, while
          // screen readers hear only the `aria-label`.
          return (
            <ListItem
              key={id}
              {...{ name, index, isSelected, isFull }}
              count={blocks.length}
              onMove={(step) => onMove(id, step)}
              {...(type !== "ticket" && { onCopy: () => onDuplicate(id), onRemove: () => onRemove(id) })}
              head={
                <div className="tw:relative tw:flex tw:min-h-13 tw:min-w-0 tw:grow tw:flex-col tw:justify-center tw:rounded-control tw:px-3 tw:py-1.5 tw:hover:bg-hover">
                  <button
                    type="button"
                    aria-pressed={isSelected}
                    aria-label={t("blocks.select", { block: name, number: index + 1 })}
                    onClick={() => onSelect(id)}
                    className="tw:cursor-pointer tw:text-left tw:font-medium tw:after:absolute tw:after:inset-0"
                  >
                    {name}
                  </button>
                  <span className="tw:truncate tw:text-xs tw:text-ink-soft">{describeDesignBlock(block, t)}</span>
                </div>
              }
            >
              {isSelected && children}
            </ListItem>
          );
        })}
      </ol>
      <FormControl
        label={t("blocks.add")}
        hint={isFull ? t("blocks.full", { max: LIMITS.blocks }) : t("blocks.addHint")}
        htmlFor={adderId}
      >
        <Select
          id={adderId}
          placeholder={t("blocks.addPlaceholder")}
          disabled={isFull}
          options={BLOCK_TYPES.map((value) => ({
            value,
            label: t(`blocks.${value}.name`),
            disabled: value === "ticket" && hasTicket,
          }))}
          value={null}
          onChange={(option) => option && onAdd(option.value)}
        />
      </FormControl>
    </>
  );
}
