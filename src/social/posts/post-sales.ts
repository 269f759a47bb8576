import { number, optional, record, text, type Infer } from "@/kernel/api/record";

/** What a post's ticket link has sold. */
export const PostSales = record({
  tickets: number,
  orders: number,
  /** In minor units. */
  revenue: number,
  currency: text,
  currencyExponent: optional(number),
});
export type PostSales = Infer<typeof PostSales>;
