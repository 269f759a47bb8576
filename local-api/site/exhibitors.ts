/*
 * Keeps the exhibitors in a workspace table and offers them as a collection under "exhibitors".
 * The collection is given exhibitorFields alone; the table adds ratings, a tracking link and an
 * organisation, which the lead routes change instead. Removing an exhibitor also removes its booth
 * staff and leads.
 */
import type { Api } from "../api.ts";
import { addCollection, noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { boothStaff, leads, removeBoothStaff } from "./leads.ts";
import { seedExhibitors } from "./seed.ts";

export const exhibitorFields = {
  company_name: "",
  contact_name: noText,
  contact_email: noText,
  /** "platinum", "gold", "silver" or "startup". */
  tier: "silver",
  status: "pending",
  booth_number: noText,
  booth_sqm: noNumber,
  category: noText,
  setup_confirmed: false,
  agreement_signed: false,
  website: noText,
};

export const exhibitors = workspaceTable(
  {
    ...exhibitorFields,
    // How their leads are collected.
    ratings: [] as string[],
    tracking_link_id: noNumber,
    organisation_id: noNumber,
  },
  seedExhibitors,
);

export const isAway = ({ status }: { status: string }): boolean => status === "cancelled";

export const addExhibitorRoutes = (api: Api) =>
  addCollection(api, {
    path: "exhibitors",
    kind: "exhibitor",
    section: "exhibitors",
    table: exhibitors,
    fields: exhibitorFields,
    // Staff and leads hold the exhibitor's id as a number, while the row's own id is text, hence
    // Number(id). Staff go through removeBoothStaff, leads straight from their table.
    onRemove({ id }) {
      const theirs = ({ exhibitor_id }: { exhibitor_id: number }) => exhibitor_id === Number(id);
      for (const staff of boothStaff(api.world).all(theirs)) removeBoothStaff(api.world, staff);
      for (const lead of leads(api.world).all(theirs)) leads(api.world).remove(lead.id);
    },
    check: ({ company_name }) => ({ company_name: !company_name.trim() && "Required" }),
  });
