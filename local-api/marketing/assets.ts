/*
 * Keeps the marketing files of events and brands, with the folders they lie in, and serves both
 * kinds of owner through one loop. Reading has a route of its own, which filters by rights and by
 * whether an asset is live, while writing goes through addResource with the checks given here.
 * Creating or changing an asset also runs announce, which either mails the promoters or puts
 * itself on the world's clock until the asset shows.
 */
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { sendMessage } from "../outside/messages.ts";
import { addResource } from "../resource.ts";
import { brandFor, eventFor, may, userFor } from "../rights.ts";
import { table } from "../table.ts";
import { teamOf } from "../teams.ts";
import { toApiTime } from "../times.ts";
import { isCancelled } from "../tickets/inventory.ts";
import type { World } from "../world.ts";

interface Kept {
  id: string;
  eventId?: string;
  brandId?: string;
  created_at: string;
  updated_at: string;
}

const FOLDER = { name: "", parent_folder_id: null as string | null };
/**
 * These defaults serve three ends: they fill in the sample rows, give AssetRow its type, and are
 * the fields handed to addResource. isAnnounced stays out of them, so it isn't among those fields.
 */
const ASSET = {
  file_url: "",
  asset_type: "file",
  channel: "general",
  title: "",
  description: "",
  suggested_caption: "",
  file_name: "",
  mime_type: "",
  thumbnail_url: "",
  width: null as number | null,
  height: null as number | null,
  is_hidden: false,
  visible_from: null as string | null,
  folder_id: null as string | null,
  tags: [] as string[],
  notify_on_go_live: false,
};
type FolderRow = Kept & typeof FOLDER;
type AssetRow = Kept & typeof ASSET & { isAnnounced?: boolean };

/**
 * Counts from the start of the world, so sample 712, with 3 days, turns live three days into a
 * run.
 */
const dayOf = (world: World, days: number) => toApiTime(world.startedAt.getTime() + days * DAY);
const madeOn = (world: World, days: number) => ({ created_at: dayOf(world, days), updated_at: dayOf(world, days) });

const folders = table<FolderRow>((world) => [
  { id: "701", eventId: "101", name: "Social", parent_folder_id: null, ...madeOn(world, -30) },
  { id: "702", eventId: "101", name: "Stories", parent_folder_id: "701", ...madeOn(world, -28) },
  { id: "703", brandId: "10", name: "Press kit", parent_folder_id: null, ...madeOn(world, -90) },
]);

export const assets = table<AssetRow>((world) => {
  const picture = (id: string, poster: number, title: string, days: number, more: Partial<AssetRow>): AssetRow => ({
    ...ASSET,
    ...madeOn(world, days),
    id,
    title,
    asset_type: "image",
    file_url: `/api/posters/${poster}.svg`,
    file_name: `${title.toLowerCase().replaceAll(" ", "-")}.svg`,
    mime_type: "image/svg+xml",
    width: 600,
    height: 400,
    ...more,
  });
  const eventId = "101";
  return [
    picture("711", 101, "On sale now", -25, {
      eventId,
      channel: "instagram_post",
      tags: ["on sale"],
      suggested_caption: "Winter Lights is back. Tickets are on sale now, link in bio.",
    }),
    picture("712", 108, "Line-up reveal", -2, { eventId, tags: ["line-up"], visible_from: dayOf(world, 3) }),
    picture("713", 105, "Countdown", -1, { eventId, folder_id: "702", channel: "instagram_story" }),
    picture("714", 102, "Support act", -12, { eventId, folder_id: "701", channel: "facebook_post", tags: ["line-up"] }),
    picture("715", 107, "Season artwork", -60, { brandId: "10", suggested_caption: "A new season at Lantern Hall." }),
    picture("716", 108, "Press picture", -80, { brandId: "10", folder_id: "703", tags: ["press"] }),
  ];
});

/**
 * Reads the stored time as UTC by putting a T for the space and a Z at the end. No date gives the
 * epoch, which is long past, so such an asset is live at once unless hidden. Text that isn't a
 * date gives an invalid Date, which the check below refuses.
 */
const goesLiveAt = ({ visible_from: from }: AssetRow) => new Date(from ? `${from.replace(" ", "T")}Z` : 0);
const isLive = (world: World, asset: AssetRow) => !asset.is_hidden && goesLiveAt(asset) <= world.now();

/** Tells the team's promoters, once, as soon as the asset shows. */
function announce(world: World, id: string): void {
  // Looked up afresh by id, because a timer may fire after the asset was changed or removed.
  const asset = assets(world).find(id);
  if (!asset?.notify_on_go_live || asset.isAnnounced || asset.is_hidden) return;
  // If the date has moved further away by the time a timer fires, this waits again. Several
  // changes can leave several timers for one asset; isAnnounced lets only the first of them send.
  if (!isLive(world, asset)) return void world.clock.at(goesLiveAt(asset), () => announce(world, id));
  const event = world.events.find(asset.eventId);
  if (event && isCancelled(event)) return;
  asset.isAnnounced = true;
  const [scope, scopeId] = asset.eventId ? (["event", asset.eventId] as const) : (["brand", asset.brandId] as const);
  const promoters = teamOf(world, scope, scopeId).filter(({ role, enabled }) => role === "promoter" && enabled);
  // One person may hold several promoter rows, so the Set keeps it to one message each.
  for (const userId of new Set(promoters.map((row) => row.userId)))
    sendMessage(world, {
      to: world.users.find(userId)!.email,
      subject: `New marketing asset: ${asset.title || asset.file_name}`,
      link: { label: "Download", path: `/${scope}/${scopeId}/marketing-assets/download` },
    });
}

export function addMarketingAssetRoutes(api: Api): void {
  const { app, world } = api;
  const onChange = () => ({ updated_at: toApiTime(world.now()) });
  const onCreate = () => ({ created_at: toApiTime(world.now()), ...onChange() });
  // Climbs from a folder through its parents. In the samples, 702 within 701 is true after one
  // step, while 701 within 702 reaches null and is false. The climb ends only if no folder lies
  // inside itself, which the folders' check below guards.
  const isWithin = (id: string | null, outerId: string): boolean =>
    !!id && (id === outerId || isWithin(folders(world).find(id)?.parent_folder_id ?? null, outerId));

  for (const scope of ["event", "brand"] as const) {
    const owner = `${scope}Id` as const;
    const base = `${scope}s/:${owner}`;
    const writes = { may: `${scope}.manage` as const, only: ["create" as const, "change" as const, "remove" as const] };
    // Gives false when all is well, otherwise the message. The folder needs the same owner as the
    // row, so an event's asset can't go into 703, which belongs to a brand.
    const folderProblem = (row: Kept, id: string | null) =>
      !!id && folders(world).find(id)?.[owner] !== row[owner] && "This folder doesn't exist any more";

    app.get(`/api/${base}/marketing-assets`, (c) => {
      const event = scope === "event" ? eventFor(c, "event.view") : undefined;
      const { id } = event ?? brandFor(c, "brand.view");
      const isManaging = c.req.query("view") === "manage";
      // Asking for the manage view isn't enough: without the right to manage, the caller still
      // gets live assets only.
      const seesHidden = isManaging && may(world, userFor(c, "signedIn"), writes.may, id);
      // An event also shows the library of its brand, except in the manage view, which lists just
      // what the event itself owns.
      const isInherited = (row: Kept) => !!event && !isManaging && row.brandId === event.ownerId;
      const isShown = (row: Kept) => row[owner] === id || isInherited(row);
      const marked = (row: Kept) => ({ ...row, is_brand_library: isInherited(row) });
      const shown = assets(world).all((asset) => isShown(asset) && (seesHidden || isLive(world, asset)));
      // Even a folder's name may give a secret away.
      const holdsAny = (folder: FolderRow) => shown.some((asset) => isWithin(asset.folder_id, folder.id));
      return c.json({
        data: {
          assets: shown.map((asset) => ({ ...marked(asset), is_live: isLive(world, asset) })),
          folders: folders(world)
            .all((folder) => isShown(folder) && (seesHidden || holdsAny(folder)))
            .map(marked),
        },
      });
    });

    addResource(api, {
      ...writes,
      path: `${base}/marketing-assets`,
      table: assets,
      fields: ASSET,
      check: (asset) => ({
        file_url: !asset.file_url && "Required",
        folder_id: folderProblem(asset, asset.folder_id),
        visible_from: Number.isNaN(goesLiveAt(asset).getTime()) && "Must be a date",
      }),
      onCreate: ({ id }) => (announce(world, id), onCreate()),
      onChange: ({ id }) => (announce(world, id), onChange()),
    });

    addResource(api, {
      ...writes,
      path: `${base}/marketing-asset-folders`,
      table: folders,
      fields: FOLDER,
      check: (folder) => ({
        name: !folder.name.trim() && "Required",
        parent_folder_id: isWithin(folder.parent_folder_id, folder.id)
          ? "A folder can't go inside itself"
          : folderProblem(folder, folder.parent_folder_id),
      }),
      onCreate,
      onChange,
      // What lay in the folder moves up one level, so that nothing points at a folder that is
      // gone. Removing 701 puts asset 714 and folder 702 at the top level, while asset 713 stays
      // in 702.
      onRemove({ id, parent_folder_id: parentId }) {
        for (const asset of assets(world).all((row) => row.folder_id === id)) asset.folder_id = parentId;
        for (const folder of folders(world).all((row) => row.parent_folder_id === id))
          folder.parent_folder_id = parentId;
      },
    });
  }
}
