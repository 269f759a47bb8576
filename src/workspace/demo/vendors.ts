/*
 * Gives two example threads with suppliers at different stages: one has a draft and no messages,
 * the other a quote and the message that brought it. Their times are worked out once, when the
 * module loads.
 */
import { moment } from "./days";

/**
 * Keep the quote and its message in step: 214_000 cents is the £2,140 in the body.
 */
export const VENDOR_THREADS = [
  {
    id: 1,
    vendorName: "Brightwater Power",
    vendorCategory: "power",
    requestSummary: "A silent generator for the main stage.",
    vendorEmail: "hire@brightwater.example",
    lastMessageAt: moment(-1, "10:05"),
    draft: {
      subject: "A generator for our festival",
      body: "Hello,\n\nWe are looking for a silent generator for the main stage. Could you quote?\n\nThank you",
    },
  },
  {
    id: 2,
    vendorName: "Fieldgate Fencing",
    vendorCategory: "fencing",
    status: "quote_received",
    requestSummary: "300 m of fencing, delivered and set up.",
    vendorEmail: "office@fieldgate.example",
    lastMessageAt: moment(-2, "15:40"),
    quote: {
      currency: "GBP",
      amountCents: 214_000,
      summary: "Delivery and set-up included",
      receivedAt: moment(-2, "15:40"),
    },
    messages: [
      { id: 1, fromName: "Fieldgate Fencing", sentAt: moment(-2, "15:40"), body: "We can do that for £2,140." },
    ],
  },
];
