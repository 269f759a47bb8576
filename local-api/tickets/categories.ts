/*
 * Lets an event's team list its ticket categories and its managers change them. Reading and
 * writing are two resources on one table, since their paths, rights and answer shapes differ.
 */
import type { Api } from "../api.ts";
import { addResource } from "../resource.ts";
import { table } from "../table.ts";
import { nameProblem } from "./checks.ts";
import { ticketTypes } from "./inventory.ts";

export const ticketCategories = table<{ id: string; eventId: string; name: string }>();

export function addCategoryRoutes(api: Api): void {
  addResource(api, {
    path: "event/:eventId/categories",
    table: ticketCategories,
    may: "event.view",
    only: ["list"],
    list: ({ rows }) => ({ data: { attributes: rows } }),
    arrange: (rows) => rows,
  });
  addResource(api, {
    path: "event/:eventId/category",
    table: ticketCategories,
    may: "event.manage",
    only: ["create", "change", "remove"],
    fields: { name: "" },
    one: (attributes) => ({ data: { attributes } }),
    check: ({ name }, { others }) => ({
      name: nameProblem(
        name,
        others.map((other) => other.name),
        "A category with this name already exists",
      ),
    }),
    // The ticket types outlive their category. Without this they would keep pointing to an id that
    // is gone.
    onRemove({ id }, { world }) {
      for (const type of ticketTypes(world).all(({ categoryId }) => categoryId === id)) type.categoryId = null;
    },
  });
}
