/*
 * Lets people walk through a library of folders and assets, narrowed by channel and tag and put in
 * a chosen order. The address is the single source of what is shown: its values are gathered into
 * `asked`, contentsOf turns them and the library into the trail, folders and assets to draw, and
 * links or selects write the next address. Nothing is held in component state, so going back or
 * sharing the address brings up the same view.
 */
import { Fragment } from "react";
import { useTranslation } from "react-i18next";
import { Link, useSearchParams } from "react-router";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Icon } from "@/kit/icons/Icon";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { FilterBar } from "@/kit/table/FilterBar";
import { AssetCard } from "./AssetCard";
import { contentsOf, itemCountOf, SORTS } from "./folders";
import { CHANNELS, type Folder, type Library, type MarketingAsset } from "./marketing-assets";

/**
 * Both menus are optional. Without them the folders and cards are drawn with no menu, which is how
 * the same browser serves people who may look but not manage.
 */
interface AssetBrowserProps {
  library: Library;
  assetMenu?: (asset: MarketingAsset) => Actions;
  folderMenu?: (folder: Folder) => Actions;
}

const GRID = "tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(18rem,100%),1fr))] tw:gap-3";

/** Folders and their assets; the address holds the open folder, the filters and the order. */
export function AssetBrowser({ library, assetMenu, folderMenu }: AssetBrowserProps) {
  const { t } = useTranslation("marketingAssets");
  const [address] = useSearchParams();
  const { controls, change } = useListAddress({ filters: { channel: "", tag: "" } });
  // Channel and tag come through the list controls, folder and order straight from the address. No
  // folder means the top level, and no order means "added".
  const asked = { ...controls.filters, folder: address.get("folder") ?? "", order: address.get("order") ?? "added" };
  const { trail, folders, assets, isFiltered } = contentsOf(library, asked);
  // The query is built afresh from folder and order, so opening a folder drops the channel and tag
  // filters. The order is read raw from the address rather than from `asked`, which keeps the
  // default out of the links; blank values are left out too.
  const linkTo = (folder = "") => {
    const kept = Object.entries({ folder, order: address.get("order") ?? "" }).filter(([, value]) => value);
    return { search: new URLSearchParams(kept).toString() };
  };

  // Offers the channels that some asset in the whole library uses, not just those in the open
  // folder, so the choices stay the same while moving between folders. They keep the order of
  // CHANNELS.
  const used = CHANNELS.filter((channel) => library.assets.some((asset) => asset.channel === channel));
  const channels = used.map((value) => ({ value, label: t(`channels.${value}`) }));
  // The set removes repeats, since many assets can share a tag. The plain sort below compares
  // character codes, so capitals come before small letters.
  const tagNames = new Set(library.assets.flatMap((asset) => asset.tags));
  const tags = [...tagNames].toSorted().map((value) => ({ value, label: value }));
  const sorts = SORTS.map((value) => ({ value, label: t(`sort.${value}`) }));
  // Ties one select to one entry of `asked`; the name is also the address parameter that gets
  // written. A value that is not among the options, such as a tag no asset has any more, gives
  // null, and the select shows nothing chosen.
  const choice = (name: keyof typeof asked, options: { value: string; label: string }[]) => ({
    options,
    value: options.find(({ value }) => value === asked[name]) ?? null,
    // Clearing a select hands over null, which reaches `change` as undefined for this name and
    // leaves the other names untouched.
    onChange: (option: { value: string } | null) => change({ [name]: option?.value }),
  });

  // The last folder of the trail is the open one and is written as plain text, while its ancestors
  // are links. For a trail of A, B, C the line reads: all assets / A / B / C, with the first link
  // leading to the top level. The empty state needs both lists to be empty, and its wording
  // depends on whether a filter is the cause.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <FilterBar activeCount={controls.filterBar.activeCount} onClear={controls.filterBar.onClear}>
        <Select
          ariaLabel={t("channelLabel")}
          placeholder={t("allChannels")}
          isClearable
          {...choice("channel", channels)}
        />
        {tags.length > 0 && (
          <Select ariaLabel={t("tagLabel")} placeholder={t("allTags")} isClearable {...choice("tag", tags)} />
        )}
        <Select ariaLabel={t("sortLabel")} {...choice("order", sorts)} />
      </FilterBar>
      {trail.length > 0 && (
        <nav aria-label={t("folders")} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm">
          {[{ id: "", name: t("allAssets") }, ...trail.slice(0, -1)].map(({ id, name }) => (
            <Fragment key={id}>
              <Link className="tw:link" to={linkTo(id)}>
                {name}
              </Link>
              <span aria-hidden className="tw:text-ink-faint">
                /
              </span>
            </Fragment>
          ))}
          <span aria-current="page" className="tw:font-medium">
            {trail.at(-1)?.name}
          </span>
        </nav>
      )}
      {folders.length > 0 && (
        <ul aria-label={t("folders")} className={GRID}>
          {folders.map((folder) => (
            <li
              key={folder.id}
              className="tw:flex tw:min-w-0 tw:items-center tw:rounded-card tw:border tw:border-line tw:bg-surface tw:pr-3 tw:hover:border-line-strong"
            >
              <Link
                to={linkTo(folder.id)}
                className="tw:flex tw:min-w-0 tw:grow tw:items-center tw:gap-3 tw:p-3 tw:text-sm"
              >
                <Icon name="folder-open-outline" size={20} />
                <span className="tw:min-w-0">
                  <span className="tw:block tw:truncate tw:font-medium">{folder.name}</span>
                  <span className="tw:text-ink-soft">
                    {t("items", { count: itemCountOf(library, folder) })}
                    {folder.isBrandLibrary && ` · ${t("brandLibraryBadge")}`}
                  </span>
                </span>
              </Link>
              {folderMenu && <RowMenu actions={folderMenu(folder)} name={folder.name} />}
            </li>
          ))}
        </ul>
      )}
      {assets.length > 0 && (
        <ul aria-label={t("title")} className={GRID}>
          {assets.map((asset) => (
            <AssetCard key={asset.id} asset={asset} menu={assetMenu?.(asset)} />
          ))}
        </ul>
      )}
      {!assets.length && !folders.length && (
        <EmptyState iconName="folder-open-outline" title={t(isFiltered ? "noneForFilter" : "emptyFolder")} />
      )}
    </div>
  );
}
