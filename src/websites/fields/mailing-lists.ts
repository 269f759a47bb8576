import { flag, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";

/** A list that people join on a brand's pages. */
const MailingList = record({ slug: text, name: text, requiresDoubleOptin: flag });
export type MailingList = Infer<typeof MailingList>;

/** The site tells on whose behalf the brand's lists are read. */
export const mailingListsQuery = (brandId: string, siteId: string) =>
  listQuery({ path: `brands/${brandId}/mailing-lists`, of: MailingList, params: { site_id: siteId } });
