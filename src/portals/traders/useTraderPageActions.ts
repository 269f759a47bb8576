/*
 * Builds the writes for a trader's details, products, load-in slot, contract and certificates.
 * Each sends its request through `linkClient` and passes the answer to `readPage`, so it yields a
 * whole page rather than the changed part. The link's query and the texts for success and failure
 * are shared. Details take a longer way through `saveFields`, which may send twice.
 */
import type { ContractSigning } from "@/artists/ContractSignForm";
import { linkClient } from "@/kernel/api/api-client";
import { readSaved } from "@/kernel/api/record";
import { timesOf } from "@/people/shift-times";
import { useVendorLabels } from "@/site/useTraderLabels";
import { toServerBody } from "@/workspace/collection";
import { saveFields } from "../useLinkAction";
import { useLinkWrite } from "../page/useLinkWrite";
import { TraderPage, traderLinkPath, traderLinkQuery, type Product } from "./trader-link";

type Details = Omit<TraderPage["trader"], "status" | "version">;

interface DetailsChange {
  changes: Partial<Details>;
  /** The details as they were when the editing began, and their version. */
  seen: Details;
  version: number;
}

interface Certificate {
  file: File;
  label: string;
  expiresOn: string;
}

/**
 * Finds the slot by its id, so a changed order of slots doesn't count as a change of its times.
 */
export const loadInTimesOf = ({ loadInSlots }: TraderPage, slotId: string) =>
  timesOf(loadInSlots.find(({ id }) => id === slotId));

export const readPage = (answer: { data: unknown }) => readSaved(TraderPage, answer, undefined);

/** What every trader sends before the event. */
export function useTraderPageActions(token: string) {
  const { t } = useVendorLabels();
  const path = traderLinkPath(token);
  const shared = {
    link: traderLinkQuery(token),
    success: t("portalPage.saved"),
    failure: {
      version_conflict: t("portalPage.changedElsewhere"),
      slot_full: t("portalPage.loadIn.slotFull"),
      otherwise: t("errors.generic"),
    },
  };
  return {
    update: useLinkWrite({
      ...shared,
      // On a version conflict `saveFields` reads the page again and compares just the fields in
      // `changes` with `seen`. Sent with version 4 while the page is at 5, a change still goes
      // through as 5 if others touched different fields; if one of the same fields differs, the
      // conflict is thrown.
      write: ({ changes, seen, version }: DetailsChange, attempt) =>
        saveFields({
          link: shared.link,
          changes,
          seen: { ...seen },
          version,
          nowIn: ({ trader }) => ({ fields: trader, version: trader.version }),
          send: async (expected_version) =>
            readPage(await linkClient.patch(path, { ...toServerBody(changes), expected_version }, attempt)),
        }),
    }),
    addProduct: useLinkWrite({
      ...shared,
      write: async (product: Omit<Product, "id">, attempt) =>
        readPage(await linkClient.post(`${path}/products`, toServerBody(product), attempt)),
    }),
    removeProduct: useLinkWrite({
      ...shared,
      write: async ({ id }: Product, attempt) => readPage(await linkClient.delete(`${path}/products/${id}`, attempt)),
    }),
    bookLoadIn: useLinkWrite({
      ...shared,
      // Slot ids are strings on the page but go out as numbers: "12" is sent as 12.
      write: async (slotId: string, attempt) =>
        readPage(await linkClient.post(`${path}/load-in`, { load_in_slot_id: Number(slotId) }, attempt)),
      goesBy: loadInTimesOf,
    }),
    acceptContract: useLinkWrite({
      ...shared,
      write: async ({ signerName, consent, digest }: ContractSigning & { digest: string }, attempt) =>
        readPage(await linkClient.post(`${path}/contract`, { signer_name: signerName, ...consent, digest }, attempt)),
    }),
    addCertificate: useLinkWrite({
      ...shared,
      async write({ file, label, expiresOn }: Certificate, attempt) {
        // A file can't travel in a JSON body, so the field names are written in the server's
        // spelling by hand here, without `toServerBody`.
        const form = new FormData();
        form.append("file", file);
        form.append("label", label.trim());
        form.append("expires_on", expiresOn);
        return readPage(await linkClient.post(`${path}/certificates`, form, attempt));
      },
    }),
  };
}
