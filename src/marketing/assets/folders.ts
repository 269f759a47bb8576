/*
 * Makes a tree out of a flat list of folders that know only their parent. trailTo walks up from a
 * folder, and the rest builds on it: activity is passed up the trail, contentsOf uses it to tell
 * what lies below the open folder, and folderOptions turns it into path labels. Nothing here
 * changes the library it is given.
 */
import { readDate } from "@/kernel/format/dates";
import { compareNames } from "@/kit/values/compare-names";
import type { Folder, Library, MarketingAsset } from "./marketing-assets";

type Dated = Partial<Pick<Folder, "createdAt" | "updatedAt">>;
type Linked = Pick<Folder, "id" | "parentFolderId">;

const millisecondsOf = (text?: string) => readDate(text, "UTC")?.getTime();
/**
 * An unreadable updatedAt counts as missing. A row with neither date gets 0 and so sorts as the
 * oldest.
 */
const timeOf = (row: Dated) => millisecondsOf(row.updatedAt) ?? millisecondsOf(row.createdAt) ?? 0;

/** The folders from the top down to this one; a loop in the parent links ends the walk. */
function trailTo<Row extends Linked>(folders: Row[], folderId: string | null): Row[] {
  const trail: Row[] = [];
  const find = (id: string | null) => folders.find((folder) => folder.id === id);
  // Each parent goes in front: for "inner" inside "top" the trail is top, inner. An unknown or
  // null id gives an empty trail.
  for (let folder = find(folderId); folder && !trail.includes(folder); folder = find(folder.parentFolderId))
    trail.unshift(folder);
  return trail;
}

/** The time of the latest change inside each folder, at any depth. */
export function latestFolderActivity(
  folders: (Linked & Dated)[],
  assets: (Pick<MarketingAsset, "folderId"> & Dated)[],
): Map<string, number> {
  // Every folder starts with an entry, and trailTo returns none but these folders, so the lookup
  // in raise always finds a number.
  const latest = new Map(folders.map(({ id }) => [id, 0]));
  const raise = (folderId: string | null, time: number) => {
    for (const { id } of trailTo(folders, folderId)) latest.set(id, Math.max(latest.get(id)!, time));
  };
  for (const folder of folders) raise(folder.id, timeOf(folder));
  for (const asset of assets) raise(asset.folderId, timeOf(asset));
  return latest;
}

export const SORTS = ["added", "updated", "name"] as const;

/** What a folder shows. A channel or a tag looks into the folders below it too. */
export function contentsOf(library: Library, asked: Record<"folder" | "channel" | "tag" | "order", string>) {
  const { folders, assets } = library;
  const trail = trailTo(folders, asked.folder);
  // Undefined at the top level, and also when the asked folder isn't in the list.
  const here = trail.at(-1)?.id;
  // Both sides are undefined for a parent that is null or no longer in the list, so such items
  // show at the top level instead of vanishing.
  const isHere = (id: string | null) => folders.find((folder) => folder.id === id)?.id === here;
  const isBelow = (id: string | null) => !here || trailTo(folders, id).some((folder) => folder.id === here);
  const isFiltered = !!(asked.channel || asked.tag);
  const matches = ({ channel, tags, folderId }: MarketingAsset) =>
    (!asked.channel || channel === asked.channel) && (!asked.tag || tags.includes(asked.tag)) && isBelow(folderId);

  function sorted<Row extends Dated>(rows: Row[], nameOf: (row: Row) => string, changedAt: (row: Row) => number) {
    // Any order other than "updated" and "name" means by creation, newest first, with names
    // settling ties.
    const at = asked.order === "updated" ? changedAt : (row: Row) => millisecondsOf(row.createdAt) ?? 0;
    const byName = (a: Row, b: Row) => compareNames(nameOf(a), nameOf(b));
    return rows.toSorted(asked.order === "name" ? byName : (a, b) => at(b) - at(a) || byName(a, b));
  }
  const activity = latestFolderActivity(folders, assets);
  return {
    trail,
    isFiltered,
    folders: sorted(
      isFiltered ? [] : folders.filter((folder) => isHere(folder.parentFolderId)),
      ({ name }) => name,
      ({ id }) => activity.get(id) ?? 0,
    ),
    assets: sorted(
      assets.filter(isFiltered ? matches : (asset) => isHere(asset.folderId)),
      ({ title, fileName }) => title || fileName,
      timeOf,
    ),
  };
}

/**
 * Counts direct contents only: a subfolder is one item, however much it holds.
 */
export const itemCountOf = ({ folders, assets }: Library, { id }: Folder): number =>
  folders.filter((folder) => folder.parentFolderId === id).length +
  assets.filter((asset) => asset.folderId === id).length;

/** Every folder by its whole path, but for the one that is being moved and those inside it. */
export const folderOptions = (folders: Folder[], movedId?: string) =>
  folders
    .map(({ id }) => ({ value: id, trail: trailTo(folders, id) }))
    .filter(({ trail }) => !trail.some(({ id }) => id === movedId))
    .map(({ value, trail }) => ({ value, label: trail.map(({ name }) => name).join(" / ") }))
    .toSorted((a, b) => compareNames(a.label, b.label));
