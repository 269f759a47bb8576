/*
 * Builds the requests for auctions and their bids. Reads are query definitions that parse rows
 * into the records of `auction.ts`; writes pass on the caller's `attempt`. The paths extend one
 * base path, so a change to it reaches reads and writes alike.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record, text } from "@/kernel/api/record";
import { listQuery, pagedQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { AuctionBid, EventAuction } from "./auction";

export const auctionsPath = (eventId: string) => `events/${eventId}/auctions`;

export const auctionsQuery = (eventId: string) =>
  listQuery({ path: auctionsPath(eventId), of: EventAuction, at: "auctions" });

/**
 * Paged, unlike the auctions, which are read as one list.
 */
export const bidsQuery = (eventId: string, auctionId: string) =>
  pagedQuery({ path: `${auctionsPath(eventId)}/${auctionId}/bids`, of: AuctionBid, at: "bids" });

/**
 * An existing auction is replaced by PUT; without an id the input is posted to the collection as a
 * new one.
 */
export const saveAuction = (eventId: string, auctionId: string | undefined, input: object, attempt: Attempt) =>
  auctionId
    ? apiClient.put(`${auctionsPath(eventId)}/${auctionId}`, input, attempt)
    : apiClient.post(auctionsPath(eventId), input, attempt);

/** `message` says what didn't go as planned. */
export const completeAuction = async (eventId: string, auctionId: string, attempt: Attempt) =>
  readAnswer(
    record({ message: text }),
    await apiClient.post(`${auctionsPath(eventId)}/${auctionId}/complete`, {}, attempt),
  );

export const cancelBid = (eventId: string, auctionId: string, bidId: string, attempt: Attempt) =>
  apiClient.post(`${auctionsPath(eventId)}/${auctionId}/bids/${bidId}/cancel`, {}, attempt);
