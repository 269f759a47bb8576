// What a brand bills its own customers with. These writes carry no request id, version or security token.
import { queryOptions, useQuery } from "@tanstack/react-query";
import { anyRecord } from "@/kernel/api/fallback-fields";
import { readRecord } from "@/kernel/api/loose-values";
import { readPages } from "@/kernel/cache/queries";
import { field, id, list, moment, number, optional, parse, record, text } from "@/kernel/api/record";
import type { Infer, Schema } from "@/kernel/api/record";
import { periodMoments } from "@/kit/date-picker/period";
import { readMoney } from "../money/amounts";
import { bankingKey, bankingKeys } from "../banking-keys";
import { bankingPagedQuery } from "../requests/banking-lists";
import { bankingPath, bankingQuery } from "../requests/banking-reads";
import { dueBoundsOf } from "./invoice-rules";

/**
 * Writes and queries must take their keys from here, or a refresh misses the data it is meant for.
 * The dialogs that change an existing invoice refresh invoicesRoot, while saving a new draft
 * refreshes the invoices list key.
 */
export const billingKeys = {
  invoicesRoot: bankingKeys.invoicesRoot,
  invoices: bankingKey("invoices", "list"),
  invoice: bankingKey("invoices", "detail"),
  lineItems: bankingKey("invoices", "lines"),
  billingCustomersRoot: bankingKey("billing-customers"),
  billingCustomers: bankingKey("billing-customers", "list"),
  billingCustomerDetail: bankingKey("billing-customers", "detail"),
  products: bankingKey("products"),
  prices: bankingKey("prices"),
};

type Collection = "invoices" | "billing-customers" | "products" | "prices";

/**
 * Encoding the steps keeps an id with a slash in one segment: the steps "a/b" and "update" under
 * prices give prices/a%2Fb/update. The collection is joined in as it is, since its type allows
 * just four fixed words.
 */
export const billingPath = (brandId: string, collection: Collection, ...steps: string[]): string =>
  bankingPath(brandId, [collection, ...steps.map(encodeURIComponent)].join("/"));

/**
 * The names here are camel case, while the bank's are snake case: billingCustomerId is filled from
 * billing_customer_id. The total is absent because it needs two raw fields at once, which
 * BankingInvoice combines.
 */
const InvoiceFields = record({
  id,
  number: text,
  status: text,
  paymentStatus: text,
  billingCustomerId: text,
  memo: text,
  collectionMethod: text,
  currency: text,
  dueAt: text,
  daysUntilDue: optional(number),
  createdAt: moment,
  paidAt: moment,
  hostedUrl: text,
});

export const BankingInvoice = field((value) => {
  const sent = readRecord(value);
  // The customer's id may arrive under either name. It is put under billing_customer_id before
  // parsing, and || lets an empty value fall through to customer too.
  const invoice = parse(InvoiceFields, { ...sent, billing_customer_id: sent.billing_customer_id || sent.customer });
  return { ...invoice, total: readMoney(sent.total_amount, sent.currency) };
});
export type BankingInvoice = Infer<typeof BankingInvoice>;

/**
 * Prefers the flat amount and falls back to the unit amount on null or undefined alone. A
 * flat_amount of 0 therefore counts as a price of 0, which || would have skipped.
 */
const amountOf = (price: unknown, currency: unknown) =>
  readMoney(readRecord(price).flat_amount ?? readRecord(price).unit_amount, currency);

/**
 * The unit price is read with the currency of the line, not one from the nested price. Label and
 * description are folded into one text, the label first, so screens needn't choose between them.
 */
export const InvoiceLineItem = field((value) => {
  const { price, amount, currency } = readRecord(value);
  const { label, description, ...line } = parse(
    record({ id, label: text, description: text, quantity: number }),
    value,
  );
  return {
    ...line,
    text: label || description,
    unitPrice: amountOf(price, currency),
    amount: readMoney(amount, currency),
  };
});
export type InvoiceLineItem = Infer<typeof InvoiceLineItem>;

export const BillingCustomer = record({
  id,
  type: text,
  name: text,
  email: text,
  phoneNumber: text,
  description: text,
  nickname: text,
  metadata: anyRecord,
  /** Under the names that its form and the bank use. */
  address: record({ address_line1: text, suburb: text, state: text, postcode: text, country_code: text }),
  createdAt: moment,
});
export type BillingCustomer = Infer<typeof BillingCustomer>;

export const Product = record({ id, name: text, description: text, unit: text });
export type Product = Infer<typeof Product>;

/**
 * A price is flat when flat_amount is present, even as 0; null and a missing field both mean per
 * unit. It is archived only by an explicit active of false, so an answer without that field counts
 * as active.
 */
export const Price = field((value) => {
  const sent = readRecord(value);
  const price = parse(record({ id, productId: text, description: text }), value);
  const isFlat = (sent.flat_amount ?? null) !== null;
  return { ...price, isFlat, isActive: sent.active !== false, amount: amountOf(sent, sent.currency) };
});
export type Price = Infer<typeof Price>;

export const invoicesQuery = (brandId: string) =>
  bankingPagedQuery({
    key: billingKeys.invoices(brandId),
    path: "invoices",
    of: BankingInvoice,
    paging: "pageFromZero",
    // The filter offers one state, but the bank keeps two fields. PAID becomes status FINALIZED
    // with payment_status PAID, and UNPAID works the same way; other states go into status
    // unchanged.
    toParams({ state, created = "", due }) {
      const { from, to } = periodMoments(created);
      return {
        ...(state === "PAID" || state === "UNPAID"
          ? { status: "FINALIZED", payment_status: state }
          : { status: state }),
        "created[gte]": from,
        "created[lte]": to,
        ...dueBoundsOf(due),
      };
    },
  });

export const invoiceQuery = (brandId: string, invoiceId: string) =>
  bankingQuery({
    key: billingKeys.invoice(brandId, invoiceId),
    path: `invoices/${encodeURIComponent(invoiceId)}`,
    of: BankingInvoice,
  });

export const lineItemsQuery = (brandId: string, invoiceId: string) =>
  bankingQuery({
    key: billingKeys.lineItems(brandId, invoiceId),
    path: `invoices/${encodeURIComponent(invoiceId)}/line-items`,
    of: record({ items: list(InvoiceLineItem) }),
  });

export const billingCustomersQuery = (brandId: string) =>
  bankingPagedQuery({
    key: billingKeys.billingCustomers(brandId),
    path: "billing-customers",
    of: BillingCustomer,
    paging: "pageFromZero",
  });

export const billingCustomerQuery = (brandId: string, customerId: string) =>
  bankingQuery({
    key: billingKeys.billingCustomerDetail(brandId, customerId),
    path: `billing-customers/${encodeURIComponent(customerId)}`,
    of: BillingCustomer,
  });

/**
 * Without a customer id the path would end in a bare slash, so the query stays disabled until
 * there is one.
 */
export const useBillingCustomer = (brandId: string, customerId: string) =>
  useQuery({ ...billingCustomerQuery(brandId, customerId), enabled: !!customerId });

/** A price names its product only by id, so both lists are read to their ends. */
function catalogueQuery<Row>(brandId: string, path: "products" | "prices", of: Schema<Row>) {
  // The path doubles as the name of the key, so products and prices are cached apart. Passing the
  // signal on lets a cancelled query stop its page reads.
  const listed = bankingPagedQuery({ key: billingKeys[path](brandId), path, of, paging: "pageFromZero" });
  return queryOptions({ queryKey: listed.key, queryFn: ({ signal }) => readPages(listed, signal) });
}

/**
 * Kept apart from the hook because ProductModal fetches with the same options outside of
 * rendering.
 */
export const productsQuery = (brandId: string) => catalogueQuery(brandId, "products", Product);
export const useProducts = (brandId: string) => useQuery(productsQuery(brandId));

/** The prices, each with the name of its product. */
export function usePrices(brandId: string) {
  const products = useProducts(brandId).data;
  // Gives undefined while the products are loading, after they have failed, or when the id isn't
  // among them.
  const nameOf = (price: Price) => products?.find((product) => product.id === price.productId)?.name;
  return useQuery({
    ...catalogueQuery(brandId, "prices", Price),
    // Prices don't wait for products: until a name is found the product's id stands in for it.
    // This inline function is new on each render, so the names are filled in when the products
    // arrive, without fetching the prices again.
    select: (prices) => prices.map((price) => ({ ...price, productName: nameOf(price) ?? price.productId })),
  });
}
export type NamedPrice = Price & { productName: string };
