/*
 * Draws a select of the website's collections that suit the block's type and sends the choice
 * through updateBlock, with no form or save button between. The empty string stands for no list
 * inside the select and becomes null in the write. While a write is pending the select is
 * disabled, so a second choice waits for the first.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { FormControl } from "@/kit/form/FormControl";
import { Select } from "@/kit/select/Select";
import { collectionsFor } from "../../page/section-types";
import { collectionsQuery } from "../../sites/site-queries";
import type { Site, SiteBlock } from "../../sites/site-records";
import { useBlockMutations } from "../useBlockMutations";

interface ExternalEventsListPickerProps {
  brandId: string;
  site: Site;
  pageId: string;
  block: SiteBlock;
}

/** Lets a list of events show those of one list that are sold elsewhere too. A choice is saved at once. */
export function ExternalEventsListPicker({ brandId, site, pageId, block }: ExternalEventsListPickerProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.externalEvents" });
  const { updateBlock } = useBlockMutations(brandId, site.id, pageId);
  const { data = [] } = useQuery(collectionsQuery(brandId, site.id));
  const lists = collectionsFor(block.blockType, data).map(({ id, name }) => ({ value: id, label: name }));
  if (!lists.length) return <p className="tw:text-sm tw:text-ink-soft">{t("noList")}</p>;
  const options = [{ value: "", label: t("none") }, ...lists];
  const current = block.collectionId ?? "";
  return (
    <FormControl label={t("title")} hint={t("body")}>
      <Select
        options={options}
        value={options.find(({ value }) => value === current)}
        disabled={updateBlock.isPending}
        onChange={(option) => {
          const chosen = option?.value ?? "";
          // Picking the current entry again writes nothing. Going from list "7" to the empty entry
          // sends collection_id as null, which clears the link.
          if (chosen !== current) updateBlock.start({ id: block.id, changes: { collection_id: chosen || null } });
        }}
      />
    </FormControl>
  );
}
