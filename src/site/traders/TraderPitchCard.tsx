/*
 * Shows which pitch and zone a trader holds, lets a manager take the trader off it, and offers the
 * pitches of the site map to choose from. The sentence and the remove button read the trader's own
 * placement, while the picker works from the loaded map data. A choice stays local to the picker
 * until it is placed: tapping the plan and using the select both write the same id.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Link } from "react-router";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Select } from "@/kit/select/Select";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { isPitch } from "../pitches";
import { siteMapQuery, type SiteMapData } from "../site-map";
import { SitePlanCanvas } from "../SitePlanCanvas";
import type { Trader } from "../traders";
import { useMapCanvasLabels } from "../plan/useMapCanvasLabels";
import { usePlaceTrader } from "./usePlaceTrader";
import { useTraderActions } from "./useTraderActions";
import { useTraderLabels } from "../useTraderLabels";

interface TraderPitchCardProps {
  trader: Trader;
  canManage: boolean;
}

/** Where on the site a trader is, and the way to give them a pitch. */
export function TraderPitchCard({ trader, canManage }: TraderPitchCardProps) {
  const { t } = useTraderLabels();
  const { eventId } = useWorkspace();
  // Handed to LoadState around the picker alone, so the sentence about the current pitch does not
  // wait for the map.
  const map = useQuery(siteMapQuery(eventId));
  const { unplace } = useTraderActions(eventId);
  const { confirm, dialog } = useConfirm();
  // The map item's name decides whether the trader counts as placed. With a zone but no such name,
  // the card says the trader is not on the map and offers no removal.
  const pitch = trader.placement?.mapItem?.name;
  const zone = trader.placement?.zone?.name;

  async function takeOff(): Promise<void> {
    const isWanted = await confirm({
      title: t("pitches.remove.title", { name: trader.businessName }),
      message: sentences(t("pitches.remove.body"), t("pitches.tell")),
      confirmLabel: t("pitches.remove.confirm"),
      tone: "danger",
    });
    if (!isWanted) return;
    // The empty second handler absorbs a rejection. The button discards this promise with void, so
    // without the handler a failed removal would surface as an unhandled rejection. The success
    // notice appears only once the removal has gone through.
    await unplace(trader).then(
      () => notifySuccess(t("pitches.removed", { name: trader.businessName })),
      () => {},
    );
  }

  return (
    <section className="tw:flex tw:flex-col tw:gap-3">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <SectionTitle level={3} title={t("pitches.title")} className="tw:text-base" />
        {canManage && pitch && (
          <Button size="sm" variant="tertiary" isLoading={unplace.isPending} onClick={() => void takeOff()}>
            {t("pitches.remove.confirm")}
          </Button>
        )}
      </div>
      <p>{pitch ? t(zone ? "pitches.onMapInZone" : "pitches.onMap", { pitch, zone }) : t("pitches.notOnMap")}</p>
      <LoadState of={map}>{(data) => <PitchPicker trader={trader} canManage={canManage} data={data} />}</LoadState>
      {dialog}
    </section>
  );
}

/**
 * Without canManage the plan is still drawn, but taps do nothing and the select, the button and
 * the link to the map are left out.
 */
function PitchPicker({ trader, canManage, data }: TraderPitchCardProps & { data: SiteMapData }) {
  const { t } = useTraderLabels();
  const labels = useMapCanvasLabels();
  const { eventId, sectionName } = useWorkspace();
  const { place, isPlacing, dialog } = usePlaceTrader(eventId, data);
  // Holds an id rather than the item, so the pitch is looked up afresh whenever the map data
  // changes.
  const [chosenId, setChosenId] = useState<string>();
  const { plan, baseMap } = data.map;
  const pitches = data.items.filter(isPitch);
  // Undefined when no pitch on the map names this trader. The filters below then exclude nothing.
  const heldId = pitches.find(({ salesVendorId }) => salesVendorId === trader.id)?.id;
  // A choice lapses when its pitch is gone from the map or has become the trader's own. If the
  // trader holds A and picks B, chosen is B; once the data shows B as held, chosen is undefined,
  // the button is disabled and the plan highlights B as the held pitch.
  const chosen = pitches.find(({ id }) => id === chosenId && id !== heldId);
  const holderOf = (traderId: string | null) => data.links.traders.find(({ id }) => id === traderId)?.name;
  // Free pitches come first, since a missing holder sorts as 0 and a present one as 1. The sort is
  // stable, so map order survives within both groups: A held, B free, C held becomes B, A, C.
  const options = pitches
    .filter(({ id }) => id !== heldId)
    .toSorted((one, other) => Number(!!one.salesVendorId) - Number(!!other.salesVendorId))
    .map(({ id, name, salesVendorId }) => {
      // Undefined for a free pitch and also for a holder who is not among the linked traders. The
      // option then shows the bare pitch name.
      const holder = holderOf(salesVendorId);
      return { value: id, label: holder ? t("pitches.heldBy", { pitch: name, holder }) : name };
    });

  // The plan draws all map items, so a tap is checked against the pitches before it counts as a
  // choice.
  return (
    <>
      {plan && (
        <SitePlanCanvas
          {...plan}
          {...labels}
          items={data.items}
          baseMap={baseMap}
          selectedId={chosen?.id ?? heldId}
          canvasHeight={280}
          showLabels={false}
          onItemTap={(id) => canManage && pitches.some((each) => each.id === id) && setChosenId(id)}
        />
      )}
      {canManage && options.length > 0 && (
        <div className="tw:flex tw:flex-wrap tw:items-end tw:gap-3">
          <Select
            isSearchable
            className="tw:w-72 tw:max-w-full"
            label={t("pitches.choose")}
            placeholder={t("pitches.choosePlaceholder")}
            options={options}
            value={options.find(({ value }) => value === chosen?.id) ?? null}
            onChange={(option) => setChosenId(option?.value)}
          />
          <Button
            variant="tertiary"
            disabled={!chosen}
            isLoading={isPlacing}
            data-confirms
            aria-label={chosen && t("pitches.placeHereLabel", { name: trader.businessName, pitch: chosen.name })}
            onClick={() => place(trader.id, chosen)}
          >
            {t("pitches.placeHere")}
          </Button>
        </div>
      )}
      {canManage && !pitches.length && (
        // There is no pitch to give before one is drawn.
        <Link to={sectionAddress(eventId, "site_map")} className="tw:link tw:self-start">
          {sectionName("site_map")}
        </Link>
      )}
      {dialog}
    </>
  );
}
