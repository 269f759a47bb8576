/*
 * Puts the asset library on a page and, for those who may manage it, adds what is needed to change
 * it. One query feeds the browser and the folder lists of the dialogs. Menu entries and buttons
 * either set `open`, which decides the dialog on screen, or start one of two writes, toggle and
 * remove. Both refresh by the assets path, so the browser redraws from newly fetched data rather
 * than from local edits.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { AssetDialog, FolderDialog, UploadDialog } from "./asset-dialogs";
import { visibilityOf } from "./asset-draft";
import { AssetBrowser } from "./AssetBrowser";
import { assetsPage, assetsPath, foldersPath, libraryQuery, updateAsset } from "./marketing-assets";
import type { AssetScope, Folder, MarketingAsset } from "./marketing-assets";

export function MarketingAssetsPanel({ canManage, ...scope }: AssetScope & { canManage: boolean }) {
  const { t } = useTranslation("marketingAssets");
  const library = useQuery(libraryQuery(scope, "manage"));
  const folders = library.data?.folders ?? [];
  const [address] = useSearchParams();
  // The id from the address counts only if such a folder is loaded. A stale or mistyped one
  // becomes null, so an upload or a new folder goes to the top level instead of into a folder that
  // isn't there.
  const folderId = folders.find(({ id }) => id === address.get("folder"))?.id ?? null;
  // Each call replaces the whole object, so opening one dialog closes the others, and an empty
  // object means none is open.
  const [open, setOpen] = useState<{ isUpload?: true; asset?: MarketingAsset; folder?: Partial<Folder> }>({});
  const dialog = { scope, folders, onClose: () => setOpen({}) };

  const refreshes = { path: assetsPath(scope) };
  // A visible asset is hidden; a hidden or scheduled one is shown at once. Showing also clears the
  // date, since `isHidden: false` alone would leave a scheduled asset waiting for its day.
  const toggle = useWrite({
    write: (asset: MarketingAsset) =>
      updateAsset(
        scope,
        asset.id,
        visibilityOf(asset) === "visible" ? { isHidden: true } : { isHidden: false, visibleFrom: null },
      ),
    refreshes,
    // The asset here is the one handed to the write, as it was before the change, so "visible"
    // means it has just been hidden.
    success: (_, asset) => t(visibilityOf(asset) === "visible" ? "assetHidden" : "assetShown"),
  });
  // Serves assets and folders alike: `kind` picks the path and also completes the translation
  // keys, so its spelling must match keys such as deleteAsset.title.
  const remove = useWrite({
    write: ({ kind, id }: { kind: "Asset" | "Folder"; id: string; name: string }) =>
      apiClient.delete(`${kind === "Asset" ? assetsPath(scope) : foldersPath(scope)}/${id}`),
    refreshes,
    // The question is drawn through `remove.dialog`, which this panel has to render for a deletion
    // to be confirmed.
    confirm: ({ kind, name }) => ({
      title: t(`delete${kind}.title`),
      message: t(`delete${kind}.message`, { name }),
      confirmLabel: t(`delete${kind}.action`),
      tone: "danger",
    }),
    success: (_, { kind }) => t(`delete${kind}.done`),
  });

  const assetMenu = (asset: MarketingAsset): Actions => [
    { label: t("editOrMove"), onClick: () => setOpen({ asset }) },
    { label: t(visibilityOf(asset) === "visible" ? "hide" : "showNow"), onClick: () => toggle.start(asset) },
    {
      label: t("deleteAsset.action"),
      variant: "danger",
      // The title may be blank, so the file name stands in and the question can still say what
      // will be deleted.
      onClick: () => remove.start({ kind: "Asset", id: asset.id, name: asset.title || asset.fileName }),
    },
  ];
  const folderMenu = (folder: Folder): Actions => [
    { label: t("renameOrMove"), onClick: () => setOpen({ folder }) },
    { label: t("deleteFolder.action"), variant: "danger", onClick: () => remove.start({ ...folder, kind: "Folder" }) },
  ];

  // Spreading `canManage && …` adds nothing when it is false, so the browser then gets no menus,
  // just as the upload and folder buttons are left out.
  return (
    <DashboardSectionShell
      title={t(canManage ? "manageTitle" : "title")}
      subtitle={t(`manageSubtitle.${scope.scopeKind}`)}
      back={{ to: `${assetsPage(scope)}/download`, label: t("title") }}
      actions={
        canManage && (
          <Button startIcon={<Icon name="upload" />} onClick={() => setOpen({ isUpload: true })}>
            {t("upload")}
          </Button>
        )
      }
      secondaryActions={[
        canManage && {
          label: t("createFolder"),
          startIcon: "plus",
          // A folder without an id tells FolderDialog to create one; the open folder is offered as
          // its parent.
          onClick: () => setOpen({ folder: { parentFolderId: folderId } }),
        },
      ]}
    >
      <LoadState
        of={library}
        failedTitle={t("errorTitle")}
        isEmpty={(data) => !data.assets.length && !data.folders.length}
        empty={
          <EmptyState
            iconName="image"
            title={t("emptyTitle")}
            description={t(canManage ? "emptyToManage" : "emptyMessage")}
          />
        }
      >
        {(data) => <AssetBrowser library={data} {...(canManage && { assetMenu, folderMenu })} />}
      </LoadState>
      {open.isUpload && <UploadDialog {...dialog} folderId={folderId} />}
      {open.asset && <AssetDialog {...dialog} asset={open.asset} />}
      {open.folder && <FolderDialog {...dialog} folder={open.folder} />}
      {remove.dialog}
    </DashboardSectionShell>
  );
}
