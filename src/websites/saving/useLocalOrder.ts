import { useState } from "react";

interface Identified {
  id: string;
}

/**
 * The order of a list that the user drags, until the server's list has followed or `reorder` has failed. `onDragEnd` fits `SortableList`'s
 * `onReorder`.
 */
export function useLocalOrder<Item extends Identified>(items: readonly Item[], reorder: (ids: string[]) => unknown) {
  const [held, setHeld] = useState<{ ids: string[]; isKept: boolean }>();
  const [known, setKnown] = useState(items);
  const isSameOrder = (one: readonly string[], other: readonly string[]) => one.join() === other.join();
  const serverIds = items.map(({ id }) => id);

  if (known !== items) {
    setKnown(items);
    if (
      held &&
      !isSameOrder(
        serverIds,
        known.map(({ id }) => id),
      )
    ) {
      const left = held.ids.filter((id) => serverIds.includes(id));
      const ids = [...left, ...serverIds.filter((id) => !left.includes(id))];
      setHeld(held.isKept && !isSameOrder(ids, serverIds) ? { ids, isKept: true } : undefined);
    }
  }

  const byId = new Map(items.map((item) => [item.id, item]));
  const ordered = held?.ids.flatMap((id) => byId.get(id) ?? []) ?? [];
  return {
    items: held && ordered.length === items.length ? ordered : items,
    onDragEnd(moved: readonly Item[]) {
      const ids = moved.map(({ id }) => id);
      setHeld({ ids, isKept: false });
      const outcome = reorder(ids);
      if (outcome instanceof Promise) outcome.catch(() => setHeld(undefined));
    },
    /** Holds an order that isn't sent yet, also while the server's list changes. */
    keepOrder: (ids: string[]) => setHeld({ ids, isKept: true }),
    revert: () => setHeld(undefined),
    hasLocalOrder: !!held,
  };
}
