// Video calls that Orin's notetaker joins. She writes up what was said, by the world's clock.
import { meetingPlatform } from "../../../src/artists/mail/meeting-link.ts";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, HOUR, MINUTE } from "../../clock.ts";
import { toApiDay, toIso } from "../../times.ts";
import {
  addCollection,
  amend,
  noNumber,
  noText,
  workspaceTable,
  type WorkspaceRow,
} from "../../workspace/collection.ts";
import { tellWorkspace } from "../../workspace/changes.ts";
import { runPipeline } from "../../workspace/pipeline.ts";
import { taskSources } from "../../workspace/tasks/suggestions.ts";
import type { World } from "../../world.ts";
import { acceptedTaskOf } from "./follow-ups.ts";

/**
 * Keeps the video calls of an event and plays a notetaker who joins them. Creating a meeting
 * through the routes schedules its whole course on the world's clock, from waiting through
 * recording and writing to the finished notes, which are the same for each call but for the
 * deadline. The row's status is the shared state: each step looks at it before it writes, so
 * calling the notetaker off stops what is left. Action items are offered as task suggestions, as
 * those of emails are.
 */
const KIND = "meeting";

interface ActionItem {
  id: string;
  priority: string;
  description: string;
  context?: string;
  owner?: string;
  deadline?: string;
}

const meetingFields = {
  title: "",
  meeting_url: "",
  platform: "",
  /** "waiting", "recording", "writing", "analyzed", "failed" or "cancelled". */
  status: "waiting",
  subject_kind: "event",
  subject_id: noText,
  headline: noText,
  summary: noText,
  started_at: "",
  analyzed_at: noText,
  duration_minutes: noNumber,
  participants: [] as string[],
  topics: [] as { id: string; title: string }[],
  action_items: [] as ActionItem[],
  transcript: [] as { id: string; speaker: string; start_seconds: number; text: string }[],
};
type MeetingRow = WorkspaceRow & typeof meetingFields;

/** What is said in a call here. */
const notesAt = (at: number) => ({
  headline: "The stage plan stands; the sound team is one engineer short.",
  summary: "The team went through load-in and agreed on the stage plan. The Boiler Room still lacks a second engineer.",
  duration_minutes: 32,
  participants: ["Mara Lindqvist", "Stefan Gruber", "Nadia Brandt"],
  topics: [
    { id: "1", title: "Load-in" },
    { id: "2", title: "Sound team" },
  ],
  action_items: [
    {
      id: "1",
      priority: "high",
      description: "Find a second sound engineer for the Boiler Room",
      context: "One engineer can't cover the late set and the changeover.",
      owner: "Stefan Gruber",
      deadline: toApiDay(at + 4 * DAY),
    },
    { id: "2", priority: "medium", description: "Send the stage plan to all agents", owner: "Nadia Brandt" },
  ],
  transcript: [
    { id: "2", speaker: "Stefan Gruber", start_seconds: 410, text: "We are one engineer short in the Boiler Room." },
    { id: "1", speaker: "Mara Lindqvist", start_seconds: 6, text: "Let's begin with the load-in." },
    { id: "3", speaker: "Nadia Brandt", start_seconds: 1260, text: "I'll send the stage plan round." },
  ],
});

const meetings = workspaceTable(meetingFields, ({ startedAt }) => {
  // The call began 26 hours before the world's start. Its first action item is due four days after
  // that, so 70 hours after the start.
  const at = +startedAt - 26 * HOUR;
  return [
    {
      ...meetingFields,
      id: "801",
      eventId: "101",
      title: "Production call",
      meeting_url: "https://zoom.us/j/81120044",
      platform: "zoom",
      started_at: toIso(at),
      analyzed_at: toIso(at + HOUR),
      status: "analyzed",
      ...notesAt(at),
    },
  ];
});

/** The notetaker waits to be let in, records, and writes. Nobody lets her in where the link ends in "000". */
function joinCall(world: World, meeting: MeetingRow): void {
  const { id, eventId, title, meeting_url } = meeting;
  // Minutes count from the call's creation and not from the step before. The status is checked
  // when the step fires: a call cancelled at minute 10 skips both later steps, and since `next`
  // isn't run, no pipeline starts and nobody is told.
  const become = (minutes: number, next: () => Partial<MeetingRow>) =>
    world.clock.after(minutes * MINUTE, () => {
      if (!["failed", "cancelled"].includes(meeting.status)) amend(world, KIND, meeting, next());
    });
  // Returning here keeps the later steps from being scheduled at all.
  if (meeting_url.endsWith("000")) return become(1, () => ({ status: "failed" }));
  become(1, () => ({ status: "recording", started_at: toIso(world.now()) }));
  // Recording starts at minute 1 and ends at 33, which fits the 32 minutes that the notes give as
  // the duration.
  become(33, () => ({ status: "writing" }));
  become(35, () => {
    const brandId = world.events.find(eventId)?.ownerId ?? "";
    runPipeline(world, "meeting", { brandId, id, title, eventId });
    tellWorkspace(world, eventId, "meeting.analyzed", () => ({}), id);
    // The deadline in the notes counts from this moment, so it falls four days after the write-up
    // and not after the call's start.
    return { status: "analyzed", analyzed_at: toIso(world.now()), ...notesAt(+world.now()) };
  });
}

taskSources.set(KIND, (world, eventId, id) => {
  const meeting = meetings(world).find(id);
  // Covers an unknown id as well as a meeting of another event. A call that isn't written up yet
  // does give a source, with no items.
  if (meeting?.eventId !== eventId) return undefined;
  return {
    id,
    label: meeting.title,
    items: meeting.action_items.map((item) => ({
      id: item.id,
      title: item.description,
      description: item.context,
      priority: item.priority,
      due_date: item.deadline,
    })),
  };
});

export function addMeetingRoutes(api: Api): void {
  const { world } = api;
  addCollection<MeetingRow>(api, {
    path: "meetings",
    kind: KIND,
    section: "meetings",
    table: meetings,
    only: ["list", "read", "create", "change"],
    fields: { title: "", meeting_url: "", status: "waiting" },
    readers: "event.meetings",
    writers: "event.configureOrin",
    reasons: { meeting_url: "meeting_link" },
    // Each field gives its message or false. The status isn't tested on creation, where there is
    // no `before`; later it may stay as it is or become "cancelled".
    check: ({ meeting_url, status }, { before }) => ({
      meeting_url: !meetingPlatform(meeting_url) && "Paste a Zoom, Google Meet or Microsoft Teams link",
      status: !!before && !["cancelled", before.status].includes(status) && "The notetaker sets this",
    }),
    // The clone gives each meeting its own arrays. The platform can't be missing here as long as
    // `check` has refused links that `meetingPlatform` doesn't know. `started_at` is provisional:
    // it is set again when recording begins.
    onCreate: ({ title, meeting_url }) => ({
      ...structuredClone(meetingFields),
      title: title.trim() || "Video call",
      meeting_url,
      platform: meetingPlatform(meeting_url)!,
      started_at: toIso(world.now()),
    }),
    // Stricter than `check`, which lets an unchanged status pass: a change that doesn't send
    // "cancelled", such as a new title alone, is refused with 422.
    onChange(_, { sent }) {
      if (sent.status !== "cancelled") throw new Refusal(422, "Only the notetaker can be called off");
    },
    // Without a `before` the row has just been created. Joining on later writes too would schedule
    // the whole course a second time.
    onWritten({ before, after }) {
      if (!before && after) joinCall(world, after);
    },
    // Matches tasks by kind, meeting and item id, so an item's id must not change once a task was
    // made from it.
    also: (_, { id, action_items }) => ({
      action_items: action_items.map((item) => ({ ...item, accepted_task_id: acceptedTaskOf(world, KIND, id, item) })),
    }),
  });
}
