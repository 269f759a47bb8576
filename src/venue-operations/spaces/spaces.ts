/*
 * Defines the list query for a brand's spaces that the panel and pickers share.
 */
import { listQuery } from "@/kernel/cache/queries";
import { VenueSpace } from "../work/records";
import { venuePath } from "../work/venue-work";

export const spacesQuery = (brandId: string) => listQuery({ path: `${venuePath(brandId)}/spaces`, of: VenueSpace });
