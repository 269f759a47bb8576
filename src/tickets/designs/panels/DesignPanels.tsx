/*
 * Switches between the panels for blocks, artwork and page settings, and turns what they report
 * into changes of the form's document. The form holds the document, and this component keeps only
 * the open panel and the selected block's id. The panels receive slices of the document and send
 * back ids, indexes or partial changes; the handlers here build new arrays and objects from them
 * and pass these to `set`.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useForm } from "@/kit/form/useForm";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { brandKitQuery, type DesignDraft } from "../../ticket-design-service";
import { moved, newBlock, newLayer, type TicketDesignBlock } from "../design-document";
import { ArtworkLayersEditor } from "./ArtworkLayersEditor";
import { BlockEditor } from "./BlockEditor";
import { DesignBlockList } from "./DesignBlockList";
import { DesignSettingsPanel } from "./DesignSettingsPanel";

/**
 * Each name is a switch value and a translation key, and must match one of the `panel ===` tests
 * below.
 */
const PANELS = ["blocks", "artwork", "page"];

/** Edits the document of the form around it. */
export function DesignPanels({ brandId }: { brandId: string }) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "designer" });
  const { values, set } = useForm<DesignDraft>();
  const { settings, blocks, layers } = values.document;
  // Asked for here and not in the page panel, which is unmounted whenever another panel is open.
  const kit = useQuery(brandKitQuery(brandId));
  const [panel, setPanel] = useState("blocks");
  const [selectedId, select] = useState<string>();
  // Gives -1 for an id that is undefined or no longer in the list. `blocks[-1]` is then undefined,
  // so once the selected block is removed, `selected` is empty without the id being reset.
  const placeOf = (id: string | undefined) => blocks.findIndex((block) => block.id === id);
  const selected = blocks[placeOf(selectedId)];

  // Adds at the end unless given a place, and selects the new block so that its editor opens.
  // `toSpliced` returns a new array and leaves the form's own untouched.
  function insert(block: TicketDesignBlock, at = blocks.length) {
    set("document.blocks", blocks.toSpliced(at, 0, block));
    select(block.id);
  }

  // Block edits are written by path: `color` in a selected block at place 2 goes to
  // `document.blocks.2.data.color`. The place is looked up from the id at each change, because
  // moving blocks shifts it.
  return (
    <Card
      aria-label={t("panels")}
      data-walkthrough="ticket-designer-blocks"
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <SegmentedSwitch
        ariaLabel={t("panels")}
        isFullWidth
        options={PANELS.map((value) => ({ value, label: t(value) }))}
        value={panel}
        onChange={setPanel}
      />
      {panel === "blocks" && (
        <DesignBlockList
          blocks={blocks}
          selectedId={selectedId}
          onSelect={(id) => select(id === selectedId ? undefined : id)}
          onAdd={(type) => insert(newBlock(type))}
          onMove={(id, step) => set("document.blocks", moved(blocks, placeOf(id), step))}
          onRemove={(id) => set("document.blocks", blocks.toSpliced(placeOf(id), 1))}
          onDuplicate={(id) => {
            // The id comes from a row of this same list, hence the `!`. The copy goes right behind
            // its source: a block at place 2 gets its copy at place 3.
            const { type, data } = blocks[placeOf(id)]!;
            insert(newBlock(type, data), placeOf(id) + 1);
          }}
        >
          {selected && (
            <BlockEditor
              block={selected}
              onChange={(name, value) => set(`document.blocks.${placeOf(selectedId)}.data.${name}`, value)}
            />
          )}
        </DesignBlockList>
      )}
      {panel === "artwork" && (
        <ArtworkLayersEditor
          layers={layers}
          pageSize={settings.pageSize}
          onAdd={(src) => set("document.layers", [...layers, newLayer({ src })])}
          onChange={(at, change) => set(`document.layers.${at}`, { ...layers[at], ...change })}
          onMove={(at, step) => set("document.layers", moved(layers, at, step))}
          onRemove={(at) => set("document.layers", layers.toSpliced(at, 1))}
        />
      )}
      {panel === "page" && (
        <DesignSettingsPanel
          settings={settings}
          brandKitFonts={kit.data}
          brandKitFontsFailed={kit.isLoadingError}
          onChange={(change) => set("document.settings", { ...settings, ...change })}
        />
      )}
    </Card>
  );
}
