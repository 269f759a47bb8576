/*
 * Describes the request for a brand's spaces, read as `VenueSpace` records.
 */
import { listQuery } from "@/kernel/cache/queries";
import { VenueSpace } from "./records";
import { venuePath } from "./venue-work";

export const spacesQuery = (brandId: string) => listQuery({ path: `${venuePath(brandId)}/spaces`, of: VenueSpace });
