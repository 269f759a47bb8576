/*
 * Serves a brand's audiences over the API and adds two actions, build and sync. A new audience
 * begins as a draft, building it starts the delayed count, and only a ready one can be synced to a
 * mailing list. New rules send an audience back to draft, so it has to be built again before a
 * first sync.
 */
import { Refusal } from "../../answers.ts";
import type { AddRoutes } from "../../api.ts";
import { mailingLists } from "../../messaging/mailing-lists.ts";
import { freeSlugOf } from "../../names.ts";
import { paged } from "../../paging.ts";
import { addResource } from "../../resource.ts";
import { toApiTime } from "../../times.ts";
import { audiences, build } from "./audiences.ts";

const addAudiences: AddRoutes = (api) => {
  const { world } = api;
  const { addAction } = addResource(api, {
    path: "brand/:brandId/social/audiences",
    table: audiences,
    may: "brand.social.audiences",
    fields: { platform: "instagram", name: "", definition: {} },
    check: ({ name, definition }) => ({
      name: !name.trim() && "Give it a name",
      definition: !Object.keys(definition).length && "Set at least one rule",
    }),
    onCreate: (_, { user }) => {
      const at = toApiTime(world.now());
      const own = { created_by_customer_id: Number(user.id), created_at: at, updated_at: at };
      return { status: "draft" as const, size: 0, last_built_at: null, mailing_list_id: null, ...own };
    },
    // Its members no longer fit its rules.
    onChange: (_, { sent }) => ({
      ...(!!sent.definition && { status: "draft" as const, size: 0 }),
      updated_at: toApiTime(world.now()),
    }),
    perPage: 20,
    list: paged.items,
    show: ({ id, brandId, ...row }) => ({ ...row, id: Number(id), brand_id: Number(brandId) }),
  });
  // `build` only sets the timer. When that fires, it counts only if the row reads "building", so
  // the status returned here has to be on the row by then.
  addAction("build", (row) => {
    build(world, row);
    return { status: "building" };
  });
  // Makes the mailing list once. A second sync finds the id on the row and changes nothing, so
  // there's no duplicate list.
  addAction("sync", ({ status, brandId, name, mailing_list_id }) => {
    if (status !== "ready") throw new Refusal(422, "Build this audience first");
    if (mailing_list_id) return {};
    // The slug has to be free among this brand's lists only; two brands may use the same one.
    const others = mailingLists(world).all((list) => list.brandId === brandId);
    const slug = freeSlugOf(name, "list", (wanted) => others.some((list) => list.slug === wanted));
    const { id } = mailingLists(world).create({ brandId, slug, name, requires_double_optin: false });
    return { mailing_list_id: Number(id) };
  });
};

export const audiencesRoutes: AddRoutes[] = [addAudiences];
