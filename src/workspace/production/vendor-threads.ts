import { textOr } from "@/kernel/api/fallback-fields";
import { id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "../collection";

const VendorThread = record({
  id,
  vendorName: text,
  /** One of `VENDOR_CATEGORIES`. */
  vendorCategory: text,
  /** `eventManagement:vendorThreads.status` names them. */
  status: textOr("drafting"),
  /** What was asked of the vendor. */
  requestSummary: text,
  vendorEmail: optional(text),
  websiteUrl: optional(text),
  lastMessageAt: moment,
  quote: optional(record({ currency: text, amountCents: number, summary: text, receivedAt: moment })),
  /** What Orin would write next. */
  draft: optional(record({ subject: text, body: text })),
  /** They come with the thread that is opened. */
  messages: list(record({ id, fromName: text, sentAt: moment, body: text })),
  version: number,
});
/** A vendor from whom the event may buy, and the conversation with them. */
export type VendorThread = Infer<typeof VendorThread>;

export const vendorThreads = collection({
  path: "vendor-threads",
  kind: "vendor_thread",
  of: VendorThread,
  shownOnly: ["lastMessageAt"],
  toBody: ({ vendorName, vendorCategory, requestSummary, vendorEmail, websiteUrl }) => ({
    vendor_name: vendorName,
    vendor_category: vendorCategory,
    request_summary: requestSummary,
    vendor_email: vendorEmail,
    website_url: websiteUrl,
  }),
  label: "eventManagement:records.vendorThread",
  nameOf: ({ vendorName }) => vendorName,
});
