/*
 * Builds example email threads and a video call, and derives suggested tasks from their action
 * items. Data flows one way: each action item becomes one task, which carries the ids of its
 * source and of the item, so it can be traced back. All days and times are worked out from today
 * when the module loads, and stay as they are until it is loaded again.
 */
import { day, moment } from "./days";

/**
 * Item ids are unique only within their thread: both threads have an "item-1", so a task's id
 * needs the thread's id too, as in "seed-task-email-thread-1-item-1". The ingestion of attachments
 * finds them by thread id, message id and exact file name, so a renamed file must be renamed
 * wherever it is asked for. The second thread names no subject, and its task gets none either.
 */
export const EMAIL_THREADS = [
  {
    id: "thread-1",
    subjectLine: "Contract and rider for the Saturday slot",
    participants: [{ name: "Freya Lund", email: "freya@northlane.example" }],
    classification: "contract",
    subjectKind: "artist",
    subjectId: "1",
    lastMessageAt: moment(-1, "09:12"),
    analyzedAt: moment(-1, "09:13"),
    messages: [
      {
        id: "message-1",
        fromName: "Freya Lund",
        sentAt: moment(-1, "09:12"),
        body: "Here is the signed contract with our hospitality rider. Could you confirm the load-in time by Friday?",
        attachments: [
          { name: "Paper Lanterns contract.pdf", size: 184_320 },
          { name: "Paper Lanterns hospitality rider.pdf", size: 96_100 },
        ],
      },
    ],
    actionItems: [
      {
        id: "item-1",
        title: "Confirm the load-in time",
        description: "Freya needs it to book the crew's van.",
        suggestedModule: "technical",
        suggestedDueDate: day(3),
      },
      {
        id: "item-2",
        title: "Pay the deposit",
        description: "Half of the fee.",
        suggestedModule: "finance",
        suggestedDueDate: day(7),
      },
    ],
  },
  {
    id: "thread-2",
    subjectLine: "Group rate for 24 rooms",
    participants: [{ name: "Omar Haddad", email: "omar@millhouse.example" }],
    classification: "hospitality",
    lastMessageAt: moment(-2, "16:40"),
    analyzedAt: moment(-2, "16:41"),
    messages: [
      {
        id: "message-2",
        fromName: "Omar Haddad",
        sentAt: moment(-2, "16:40"),
        body: "We can hold the rooms at the group rate until the end of next week.",
        attachments: [],
      },
    ],
    actionItems: [
      {
        id: "item-1",
        title: "Take up the group rate",
        description: "It ends next week.",
        suggestedModule: "travelAndAccommodation",
        suggestedDueDate: day(9),
      },
    ],
  },
];

/**
 * The times have to agree with each other: the call starts at 10:00 and lasts 45 minutes, so notes
 * of 10:52 come after its end, and a line at 640 seconds falls within it. The second action item
 * has no context or deadline, which leaves its task without a description and a due day. Items of
 * calls name no module, so their tasks all go under "other".
 */
export const MEETINGS = [
  {
    id: "meeting-1",
    status: "analyzed",
    platform: "zoom",
    title: "Production call",
    headline: "The stage plan stands; power is still open.",
    summary: "The team agreed on the stage plan and on two build days. The second generator isn't booked yet.",
    startedAt: moment(-3, "10:00"),
    analyzedAt: moment(-3, "10:52"),
    durationMinutes: 45,
    participants: ["Nia Okafor", "Tom Brandt", "Lena Fors"],
    topics: [
      { id: "topic-1", title: "Build days" },
      { id: "topic-2", title: "Power" },
    ],
    actionItems: [
      {
        id: "item-1",
        priority: "high",
        description: "Book the second generator",
        context: "The first doesn't carry the main stage and the bars.",
        owner: "Tom Brandt",
        deadline: day(5),
      },
      { id: "item-2", priority: "medium", description: "Send the stage plan to the riggers", owner: "Nia Okafor" },
    ],
    transcript: [
      { id: "line-1", speaker: "Nia Okafor", startSeconds: 12, text: "Let's start with the build days." },
      { id: "line-2", speaker: "Tom Brandt", startSeconds: 640, text: "One generator won't be enough for Saturday." },
    ],
  },
];

/**
 * Spread into every suggested task, so that those from emails and those from calls start out
 * alike: still to do, and not yet accepted.
 */
const FROM_ORIN = { status: "todo", suggestionStatus: "suggested", createdByKind: "orin" };
/**
 * Moves a time on by an item's place in its source, counted in milliseconds. The two items of the
 * first thread are thus created at 09:12:00.000 and 09:12:00.001; with equal times, nothing in
 * createdAt would tell which comes first.
 */
const later = (at: string, milliseconds: number) => new Date(Date.parse(at) + milliseconds).toISOString();

/** What Orin proposes from the emails and calls, each source's items in their order. */
export const SUGGESTED_TASKS = [
  ...EMAIL_THREADS.flatMap((thread) =>
    thread.actionItems.map((item, place) => ({
      ...FROM_ORIN,
      id: `seed-task-email-${thread.id}-${item.id}`,
      module: item.suggestedModule,
      subjectKind: thread.subjectKind,
      subjectId: thread.subjectId,
      title: item.title,
      descriptionMd: item.description,
      priority: "medium",
      dueDate: item.suggestedDueDate,
      sourceKind: "email",
      sourceEntityKind: "email_thread",
      sourceEntityId: thread.id,
      sourceEntityChildId: item.id,
      sourceEntityLabel: thread.subjectLine,
      createdAt: later(thread.lastMessageAt, place),
    })),
  ),
  ...MEETINGS.flatMap((meeting) =>
    meeting.actionItems.map((item, place) => ({
      ...FROM_ORIN,
      id: `seed-task-meeting-${meeting.id}-${item.id}`,
      module: "other",
      title: item.description,
      descriptionMd: item.context,
      priority: item.priority,
      assignees: item.owner && [{ customerId: "", customerName: item.owner }],
      dueDate: item.deadline,
      sourceKind: "meeting",
      sourceEntityKind: "meeting",
      sourceEntityId: meeting.id,
      sourceEntityChildId: item.id,
      sourceEntityLabel: meeting.title,
      createdAt: later(meeting.startedAt, place),
    })),
  ),
];
