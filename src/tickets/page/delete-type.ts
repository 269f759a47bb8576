import { deleteSurely } from "@/kernel/api/delete-surely";
import type { AddOn } from "../add-on";
import { AddonsApi, fetchEventAddons } from "../add-on-service";
import { removeTicketType } from "../ticket-service";
import { fetchDeleteBlock, type DeleteBlock } from "./carts";

export const requiresType = (addOn: AddOn, typeId: string): boolean =>
  !!addOn.prerequisiteTicketTypeIds?.includes(typeId);

/** Variants share their prerequisites, which are saved once, through their group. */
function prerequisiteSaves(addOns: AddOn[]) {
  const byRecord = new Map(
    addOns.map((addOn) => [addOn.addOnGroupId ? `group ${addOn.addOnGroupId}` : addOn.id, addOn]),
  );
  return [...byRecord.values()].map(({ id, addOnGroupId, prerequisiteTicketTypeIds }) => ({
    before: prerequisiteTicketTypeIds ?? [],
    save: (ids: string[]) =>
      addOnGroupId
        ? AddonsApi.updateAddonGroup(addOnGroupId, { prerequisiteTicketTypeIds: ids })
        : AddonsApi.updateAddon(id, { prerequisiteTicketTypeIds: ids }),
  }));
}

/** Deletes a type after freeing the add-ons that require it; answers what stood in the way instead, if anything. */
export async function deleteType(eventId: string, typeId: string): Promise<DeleteBlock | null> {
  const [block, addOns] = await Promise.all([fetchDeleteBlock(eventId, typeId), fetchEventAddons(eventId)]);
  if (block) return block;

  const freed = [];
  try {
    for (const addOn of prerequisiteSaves(addOns.filter((one) => !one.isGroup && requiresType(one, typeId)))) {
      await addOn.save(addOn.before.filter((id) => id !== typeId));
      freed.push(addOn);
    }
    await deleteSurely(() => removeTicketType(eventId, typeId));
    return null;
  } catch (failure) {
    // The type stays, so what was reserved for its holders must not be on sale to everybody.
    await Promise.allSettled(freed.map(({ save, before }) => save(before)));
    throw failure;
  }
}
