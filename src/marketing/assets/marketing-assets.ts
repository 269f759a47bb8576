import { apiClient } from "@/kernel/api/api-client";
import {
  flag,
  id,
  list,
  mainList,
  moment,
  oneOf,
  optional,
  record,
  text,
  toSnakeCase,
  type Infer,
} from "@/kernel/api/record";
import { asset } from "@/kernel/asset";
import { recordQuery } from "@/kernel/cache/queries";
import { isDesktop } from "@/kernel/desktop";
import { saveBlob } from "@/kernel/downloads/save-file";
import type { Attempt } from "@/kernel/form/useWrite";
import { Roles } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { toWebAddress } from "@/kit/values/web-address";

export interface AssetScope {
  scopeKind: "event" | "brand";
  scopeId: string;
}

// prettier-ignore
export const CHANNELS = [
  "general", "instagram_story", "instagram_post", "instagram_reel", "facebook_post", "facebook_story", "tiktok",
  "twitter", "snapchat", "whatsapp_status", "youtube_short", "threads", "pinterest", "linkedin", "email",
] as const;

const shared = { id, createdAt: moment, updatedAt: moment, isBrandLibrary: flag };

const Folder = record({ ...shared, name: text, parentFolderId: optional(id) });
export type Folder = Infer<typeof Folder>;

const MarketingAsset = record({
  ...shared,
  fileUrl: text,
  assetType: oneOf("file", "image", "video"),
  channel: oneOf(...CHANNELS),
  title: text,
  description: text,
  suggestedCaption: text,
  fileName: text,
  thumbnailUrl: text,
  isHidden: flag,
  visibleFrom: optional(moment),
  isLive: optional(flag),
  folderId: optional(id),
  tags: list(text),
  notifyOnGoLive: flag,
});
export type MarketingAsset = Infer<typeof MarketingAsset>;

const Library = record({ assets: mainList(MarketingAsset), folders: list(Folder) });
export type Library = Infer<typeof Library>;

export type AssetFields = Partial<
  Omit<MarketingAsset, keyof typeof shared | "isLive"> & { mimeType: string; width: number; height: number }
>;

/** Only what is given is written; null clears a field. */
export const toMarketingAssetPayload = (fields: AssetFields) =>
  toSnakeCase(Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)));

export const assetsPath = ({ scopeKind, scopeId }: AssetScope) => `${scopeKind}s/${scopeId}/marketing-assets`;
export const foldersPath = ({ scopeKind, scopeId }: AssetScope) => `${scopeKind}s/${scopeId}/marketing-asset-folders`;
export const assetsPage = ({ scopeKind, scopeId }: AssetScope) => `/${scopeKind}/${scopeId}/marketing-assets`;

/** The platform's support staff only look. */
export const useIsReadOnly = () =>
  useAppSelector(({ auth }) => Roles.is_ks_support_or_client_support(auth.user?.ksRole));

/** "manage" has the hidden assets too; "download" has, for an event, those of its brand too. */
export const libraryQuery = (scope: AssetScope, view: "manage" | "download") => ({
  ...recordQuery({ path: assetsPath(scope), params: { view }, of: Library }),
  // Assets go live by the clock, and an event's list holds its brand's.
  staleTime: 0,
});

export const createAsset = (scope: AssetScope, fields: AssetFields, attempt: Pick<Attempt, "headers">) =>
  apiClient.post(assetsPath(scope), toMarketingAssetPayload(fields), attempt);

export const updateAsset = (scope: AssetScope, assetId: string, fields: AssetFields) =>
  apiClient.patch(`${assetsPath(scope)}/${assetId}`, toMarketingAssetPayload(fields));

/** A link to another host would open the file instead of saving it. That is left where the host lets no page read it. */
export async function downloadAsset({ fileUrl, fileName }: Pick<MarketingAsset, "fileUrl" | "fileName">) {
  const address = asset(fileUrl);
  const answer = await fetch(address).catch((failure: unknown) => {
    const webAddress = toWebAddress(address);
    if (!webAddress) throw failure;
    openFile(webAddress);
  });
  if (!answer) return;
  if (!answer.ok) throw new Error(`The file storage answered ${answer.status}.`);
  saveBlob(await answer.blob(), fileName || (fileUrl.split(/[?#]/)[0]?.split("/").at(-1) ?? ""));
}

function openFile(address: string): void {
  const tab = window.open(address, "_blank");
  if (tab) tab.opener = null;
  // Safari opens tabs only at the press itself, and the desktop application hands them to the browser.
  else if (!isDesktop()) location.assign(address);
}
