// Where blocks stand and how they are moved. A change that isn't allowed gives back the same document.
import {
  MAX_DESIGN_BLOCKS,
  columnsOf,
  flattenBlocks,
  newBlockId,
  type BlockType,
  type DesignBlock,
  type EmailDesignDocument as Document,
} from "../design-document";

/** The top level (no parent), or one column of a columns block. */
export interface BlockList {
  parentId: string | null;
  /**
   * Counts from 0. At the top level it has no meaning, and isSameList ignores it there.
   */
  column: number;
}
export interface BlockLocation extends BlockList {
  index: number;
}

export const TOP_LEVEL: BlockList = { parentId: null, column: 0 };
export const isSameList = (one: BlockList, other: BlockList) =>
  one.parentId === other.parentId && (one.parentId === null || one.column === other.column);

/**
 * Columns, content and footer blocks stand at the top level only, so columns never nest. The type
 * is checked by insertBlocks and moveBlock, not by putIn.
 */
export const mayStandIn = (type: BlockType, { parentId }: BlockList) =>
  parentId === null || !["columns", "content", "footer"].includes(type);

export const findBlock = (document: Document, id: string | null) =>
  flattenBlocks(document.blocks).find((block) => block.id === id);

/**
 * Undefined when the parent is gone or has no such column, which insertBlocks and moveBlock take
 * as a refusal.
 */
export function blocksIn(document: Document, { parentId, column }: BlockList): DesignBlock[] | undefined {
  if (parentId === null) return document.blocks;
  const parent = findBlock(document, parentId);
  return parent && columnsOf(parent)[column]?.blocks;
}

/** Every gap between blocks, in reading order. */
export function placesIn(blocks: DesignBlock[], list = TOP_LEVEL): BlockLocation[] {
  // For a block a followed by columns K holding [b, c] and [], the gaps are top 0, top 1, K's
  // first column 0 to 2, its second column 0, and top 2.
  const upToEach = blocks.flatMap((block, index) => [
    { ...list, index },
    ...columnsOf(block).flatMap((each, column) => placesIn(each.blocks, { parentId: block.id, column })),
  ]);
  return [...upToEach, { ...list, index: blocks.length }];
}

export function locate({ blocks }: Document, id: string | null, list = TOP_LEVEL): BlockLocation | undefined {
  for (const [index, block] of blocks.entries()) {
    if (block.id === id) return { ...list, index };
    for (const [column, each] of columnsOf(block).entries()) {
      const found = locate(each, id, { parentId: block.id, column });
      if (found) return found;
    }
  }
  return undefined;
}

/** Blocks that stay as they were keep their identity, so the canvas doesn't draw them again. */
export function changeBlock(document: Document, id: string, patch: object): Document {
  const at = locate(document, id);
  if (!at) return document;
  const changed = (block: DesignBlock) => {
    // An undefined value in the patch removes the field instead of storing it.
    const fields = Object.entries({ ...block.data, ...patch }).filter(([, value]) => value !== undefined);
    return { ...block, data: Object.fromEntries(fields) } as DesignBlock;
  };
  return changeList(document, at, (blocks) => blocks.with(at.index, changed(blocks[at.index]!)));
}

/**
 * Works together with changeBlock: a change in a column becomes a change of the parent's columns,
 * which is in turn a change of the top level, where it ends. The parent must exist, so callers
 * look up the place first.
 */
function changeList(document: Document, list: BlockList, change: (blocks: DesignBlock[]) => DesignBlock[]): Document {
  if (list.parentId === null) return { ...document, blocks: change(document.blocks) };
  const columns = columnsOf(findBlock(document, list.parentId)!).map((each, column) =>
    column === list.column ? { ...each, blocks: change(each.blocks) } : each,
  );
  return changeBlock(document, list.parentId, { columns });
}

/**
 * Raises a negative index to 0 because toSpliced would count it from the end: -1 would land before
 * the last block.
 */
const putIn = (document: Document, added: DesignBlock[], at: BlockLocation) =>
  changeList(document, at, (blocks) => blocks.toSpliced(Math.max(0, at.index), 0, ...added));

/**
 * Blocks inside columns count too, so a columns block holding two adds three.
 */
export const hasRoomFor = (document: Document, added: DesignBlock[]) =>
  flattenBlocks([...document.blocks, ...added]).length <= MAX_DESIGN_BLOCKS;

/** A block that the document has already is taken from its old place. */
export function insertBlocks(document: Document, added: DesignBlock[], at: BlockLocation): Document {
  // Removal comes first, so the target's index counts without these blocks. One block that may not
  // stand there refuses them all.
  const rest = added.reduce((left, { id }) => removeBlock(left, id), document);
  return blocksIn(rest, at) && added.every(({ type }) => mayStandIn(type, at)) ? putIn(rest, added, at) : document;
}

export function removeBlock(document: Document, id: string): Document {
  const at = locate(document, id);
  return at ? changeList(document, at, (blocks) => blocks.toSpliced(at.index, 1)) : document;
}

/** The target's index counts in its list without the moved block. */
export function moveBlock(document: Document, id: string, to: BlockLocation): Document {
  const [block, from] = [findBlock(document, id), locate(document, id)];
  if (!block || !from || !mayStandIn(block.type, to)) return document;
  const rest = removeBlock(document, id);
  const list = blocksIn(rest, to);
  if (!list) return document;
  // Clamping before the comparison lets a move past the end of the last block count as no move:
  // with three blocks, the last one sent to 99 gets index 2, where it already was.
  const index = Math.min(Math.max(to.index, 0), list.length);
  return isSameList(from, to) && from.index === index ? document : putIn(rest, [block], { ...to, index });
}

export function copyOf(block: DesignBlock): DesignBlock {
  const copy = structuredClone(block);
  // Blocks in columns get new ids as well; a repeated id would make findBlock and locate stop at
  // the first one.
  for (const each of flattenBlocks([copy])) each.id = newBlockId();
  return copy;
}

/** The block after it, else the one before, else the columns block that holds it. */
export function neighbourOf(document: Document, id: string): string | null {
  const at = locate(document, id);
  if (!at) return null;
  const blocks = blocksIn(document, at)!;
  return (blocks[at.index + 1] ?? blocks[at.index - 1])?.id ?? at.parentId;
}

/** Where a block that is added from the library goes. */
export function insertionPoint(document: Document, selectedId: string | null, type: BlockType): BlockLocation {
  const [selected, at] = [findBlock(document, selectedId), locate(document, selectedId)];
  if (!selected || !at) return { ...TOP_LEVEL, index: document.blocks.length };
  // A footer can't go beside a block in a column, so the search climbs to the parent and puts it
  // after the columns block.
  if (!mayStandIn(type, at)) return insertionPoint(document, at.parentId, type);
  const [first, second] = columnsOf(selected).map(({ blocks }) => blocks.length);
  // The end of the shorter of the first two columns, or of the first when equal: lengths 2 and 0
  // give column 1, index 0.
  const inside = { parentId: selected.id, column: second! < first! ? 1 : 0, index: Math.min(first!, second!) };
  return selected.type === "columns" && mayStandIn(type, inside) ? inside : { ...at, index: at.index + 1 };
}
