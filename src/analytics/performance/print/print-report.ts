/*
 * Turns an event and the chosen options into a saved PDF. printReport reads the figures, has
 * composeReport turn them into texts, loads the logo and fonts, and hands everything to
 * drawReport. The order matters: the finished texts decide whether the Japanese fonts are needed.
 */
import japaneseFont from "@expo-google-fonts/noto-sans-jp/400Regular/NotoSansJP_400Regular.ttf?url";
import japaneseBoldFont from "@expo-google-fonts/noto-sans-jp/700Bold/NotoSansJP_700Bold.ttf?url";
import boldFont from "dejavu-fonts-ttf/ttf/DejaVuSansCondensed-Bold.ttf?url";
import normalFont from "dejavu-fonts-ttf/ttf/DejaVuSansCondensed.ttf?url";
import { queryClient } from "@/kernel/cache/query-client";
import { appConfig } from "@/kernel/config";
import { saveBlob } from "@/kernel/downloads/save-file";
import type { Event } from "@/kernel/events/event";
import { fetchRebates, refundTotalsQuery, sectionQuery, type PerformanceSection } from "../../performance-service";
import { drawReport, hasJapanese, type ReportAssets, type ReportSheet } from "./draw-report";
import { composeReport, type ReportFigures, type ReportOptions, type ReportWriter } from "./report";

/** Read afresh for every print, which carries its own date; a section that is left out isn't asked for. */
async function readFigures({ id, selectedCurrency: currency }: Event, options: ReportOptions): Promise<ReportFigures> {
  // A stale time of 0 makes fetchQuery ask the server even when the cache holds an answer.
  const section = <Name extends PerformanceSection>(name: Name) =>
    queryClient.fetchQuery({ ...sectionQuery(id, name, { currency }), staleTime: 0 });
  // One failed request fails the whole print. The results are taken by position, so the names and
  // the requests must keep the same order.
  const [sales, releases, addOns, boxOffice, rebates, refunds] = await Promise.all([
    section("sales"),
    section("release_breakdown"),
    section("add_on_breakdown"),
    options.chkBoxOfficeSales ? section("box_office_sales") : [],
    // They are known only for all sales together.
    options.chkShowRevenue && !currency ? fetchRebates(id) : null,
    options.chkShowRefunds ? queryClient.fetchQuery({ ...refundTotalsQuery(id, { currency }), staleTime: 0 }) : null,
  ]);
  // Refunds that weren't asked for become a count of 0 and an amount of null.
  return {
    sales,
    releases,
    addOns,
    boxOffice,
    rebates,
    refunds: { count: refunds?.ticketRefundsCount ?? 0, amount: refunds?.ticketRefundsAmount ?? null },
  };
}

async function bytesAt(address: string): Promise<Uint8Array> {
  const answer = await fetch(address);
  // fetch resolves for an error status too; without this check the error page would be embedded as
  // a font or picture.
  if (!answer.ok) throw new Error(`${address} answered ${answer.status}.`);
  return new Uint8Array(await answer.arrayBuffer());
}

async function loadFonts(...addresses: [normal: string, bold: string]) {
  const [normal, bold] = await Promise.all(addresses.map(bytesAt));
  return { normal: normal!, bold: bold! };
}

/**
 * The JSON holds the texts of the sheet but not its label function. Labels already written into
 * the statistics and tables show the report's language.
 */
async function loadAssets(sheet: ReportSheet): Promise<ReportAssets> {
  const [logo, fonts, japaneseFonts] = await Promise.all([
    // From the pages' own host: another may show its pictures without letting the pages read them.
    bytesAt("/resources/images/ks-logo.png"),
    loadFonts(normalFont, boldFont),
    hasJapanese(JSON.stringify(sheet)) ? loadFonts(japaneseFont, japaneseBoldFont) : undefined,
  ]);
  return { logo, fonts, japaneseFonts };
}

/** Saves the report as a PDF file. If any of its figures can't be read, or the user cancels, it fails and saves nothing. */
export async function printReport(
  event: Event,
  options: ReportOptions,
  writer: ReportWriter,
  signal: AbortSignal,
): Promise<void> {
  const figures = await readFigures(event, options);
  const { format, label } = writer;
  const { startDate, venue, selectedCurrency } = event;
  // Missing parts are dropped: without a venue, only the date and the currency are joined.
  const facts = [startDate && format.venueTime(startDate), venue?.displayName, venue?.city, selectedCurrency];
  const sheet = {
    ...composeReport(figures, options, writer),
    label,
    eventName: event.displayName,
    eventFacts: facts.filter(Boolean).join(" · "),
    generatedOn: format.moment(new Date()),
    siteAddress: appConfig.API_CONSUMER,
  };
  const assets = await loadAssets(sheet);
  // The requests run to their end even when the user cancels; this stops the print before drawing.
  // What follows has no await, so no cancel can come in between.
  signal.throwIfAborted();
  saveBlob(drawReport(sheet, assets).output("blob"), `${event.slug || event.id}-performance.pdf`);
}
