/** What is said in the longer recordings. A line that begins with a name and a colon is that person's. */

export const prices = `Customer: Excuse me, how much is this umbrella?
Assistant: It's six pounds fifty.
Customer: And these two notebooks?
Assistant: They're two pounds each. That's ten pounds fifty, please.`;

/** The five exercises of the clothes lesson. */
export const clothes: readonly string[] = [
  `Anna: Which one is your brother, Ben?
Ben: He's over there, in the green jacket.
Anna: With the black jeans?
Ben: No, he's wearing grey shorts and white trainers.`,
  `Customer: Have you got this shirt in blue?
Assistant: Yes, we have. Small, medium or large?
Customer: Medium, please.`,
  `Mum: It's cold today. Take your scarf.
Lucy: I can't find it. Can I wear your red hat?`,
  `Tom: What are you wearing to the party?
Emma: My yellow dress and my new sandals.`,
  `Assistant: How are the boots?
Customer: They're too tight. Can I try a bigger size?`,
];

/** The three Parts of the test in the middle of the first Starters course. */
export const midCourseTest: readonly string[] = [
  `Teacher: Where is the cat, Sam?
Sam: It's under the table, next to the ball.`,
  `Teacher: What's your friend's name?
Lily: Ben. He is seven, and he has two fish.`,
  `Teacher: What would you like for lunch?
Max: Rice and an egg, please. And some milk.`,
];

/** The tests that end a course, page by page as their tapescripts are printed. */
export const finalTests = [
  {
    programId: 'P04',
    level: 'Starters',
    fileName: 'Bài nghe cuối khóa Starters.mp3',
    questions: ['Where is the bird?', 'What colour is the bird?', 'What colour is the kite?'],
    pages: [
      `Teacher: Look at the garden. Can you see the bird?
Kim: Yes. It's in the tree.`,
      `Teacher: Good. Colour the bird blue.
Kim: OK. And can I colour the kite red?
Teacher: Yes, you can.`,
    ],
  },
  {
    programId: 'P07',
    level: 'Movers',
    fileName: 'Bài nghe cuối khóa Movers.mp3',
    questions: ['Where did Jack go on Saturday?', 'What did he do there?', 'What did he make on Sunday?'],
    pages: [
      `Grandma: What did you do on Saturday, Jack?
Jack: I went to the lake with my cousin.`,
      `Grandma: Did you swim?
Jack: No, it was too cold. We sailed a boat.`,
      `Grandma: And on Sunday?
Jack: It rained, so we made a cake.`,
    ],
  },
] as const;

/**
 * Only the title and the paragraphs reach the studio: scripts.ts builds one recording from each
 * passage, the one marked as reading included. The session, the Vietnamese name and the questions
 * stay out of the script, so they can be reworded without touching the recording. A change to a
 * title or a paragraph makes recording() throw until the passage is recorded again.
 */
interface Passage {
  /**
   * Not a position in the list: the passages stand in the order 35, 23, 31, 11, so look one up by
   * this number and do not rely on sorting.
   */
  readonly sessionNo: number;
  /**
   * Names the recording as well as the passage. slug() turns "The night market" into
   * "the-night-market", which gives the key "passage-the-night-market" and the mp3 of that name.
   * Two titles that differ only in capitals or punctuation would claim the same key, and the later
   * one would replace the earlier.
   */
  readonly title: string;
  readonly vietnamese: string;
  /**
   * Joined with line breaks and split again by spoken(), so each paragraph becomes one utterance
   * with its own end time in the take. Keep line breaks out of a paragraph, or it would count as
   * several. It must not open with a single word, a colon and a space either, since that word
   * would be taken for a speaker and left unsaid.
   */
  readonly paragraphs: readonly string[];
  /**
   * Pairs of a question and its model answer, in the order of the story. The number varies: the
   * turtle passage has two, the others three.
   */
  readonly questions: readonly (readonly [question: string, answer: string])[];
  /** The passage is a reading text on the sheet's only page, not a script behind the questions. */
  readonly isReading?: true;
}

/** The listening passages of B6, each with its worksheet. */
export const passages: readonly Passage[] = [
  {
    sessionNo: 35,
    title: 'The night market',
    vietnamese: 'Chợ đêm',
    paragraphs: [
      'Every Friday, the street behind our school becomes a night market. The cars go away at six, and people put up small tables and bright lamps.',
      'My aunt sells sweet corn there. I help her with the money, and afterwards she buys me a glass of mango juice.',
    ],
    questions: [
      ['On which day is the market?', 'Friday'],
      ['What does the aunt sell?', 'Sweet corn'],
      ['What does the child drink?', 'Mango juice'],
    ],
  },
  {
    sessionNo: 23,
    title: 'A garden on the roof',
    vietnamese: 'Khu vườn trên mái',
    paragraphs: [
      'We live on the ninth floor, so we have no garden. Last spring, my grandfather carried twelve boxes of earth up to the roof.',
      'Now we grow tomatoes, beans and mint. I water them early in the morning, before the sun gets too hot.',
    ],
    questions: [
      ['Which floor do they live on?', 'The ninth'],
      ['How many boxes are there?', 'Twelve'],
      ['When are the plants watered?', 'Early in the morning'],
    ],
  },
  {
    sessionNo: 31,
    title: 'The turtle beach',
    vietnamese: 'Bãi rùa',
    isReading: true,
    paragraphs: [
      'In summer, sea turtles come to the island at night. Each mother digs a hole in the sand and lays about one hundred eggs.',
      'Two months later, the babies climb out and hurry to the water. Visitors must turn off their lights, so that the babies find the sea.',
    ],
    questions: [
      ['When do the turtles come?', 'On summer nights'],
      ['Why must the lights be off?', 'So that the babies find the sea'],
    ],
  },
  {
    sessionNo: 11,
    title: 'My first concert',
    vietnamese: 'Buổi diễn đầu tiên',
    paragraphs: [
      'I started to play the guitar two years ago. Last week, I played in the school hall for the first time, and my hands were shaking.',
      'Then I saw my little sister waving in the front row. I smiled, took a deep breath, and played the whole song.',
    ],
    questions: [
      ['What does the speaker play?', 'The guitar'],
      ['Where was the concert?', 'In the school hall'],
      ['Who was waving?', 'The little sister'],
    ],
  },
];

/** A line that is printed otherwise than it is said; a direction for the studio is not said at all. */
type ScriptLine = string | { readonly printed: string; readonly said: string };

/**
 * The empty said is what keeps a direction silent: spoken() drops empty lines before it looks for
 * speakers. The page with the sports hall thus prints six lines but gives three utterances.
 * Because the line is gone by then, "[A ball bounces]" does not break the conversation either:
 * Grace keeps the first voice and Oliver, who answers after it, gets the second. As a plain string
 * the direction would be read aloud.
 */
const direction = (printed: string): ScriptLine => ({ printed, said: '' });

/** The seven pages of the sample test that ends B6. Each line fits one line of print. */
export const sampleTest: readonly (readonly ScriptLine[])[] = [
  [
    'This is the listening sample test. There are five parts.',
    'Listen carefully, and write your answers on the sheet.',
  ],
  [
    'Part one. How will Nina get to school?',
    'Dad: Are you going by bike today, Nina?',
    'Nina: No, it has a flat tyre. And I have missed the bus.',
    'Dad: Come on, then. I will take you in the car.',
  ],
  [
    'Part two. You will hear a teacher talking about a trip.',
    {
      printed: 'Teacher: We are going to the science museum on 12 May.',
      said: 'Teacher: We are going to the science museum on the twelfth of May.',
    },
    {
      printed: 'Teacher: The coach leaves at 8.15.',
      said: 'Teacher: The coach leaves at a quarter past eight.',
    },
    {
      printed: 'Teacher: Please bring £4 and a sandwich.',
      said: 'Teacher: Please bring four pounds and a sandwich.',
    },
    direction('[Pause for writing]'),
  ],
  [
    direction('[Sound of a sports hall]'),
    'Part three. Which club will Oliver join?',
    'Grace: Why not come to basketball with me, Oliver?',
    direction('[A ball bounces]'),
    'Oliver: I have piano on Tuesdays. I think I will try swimming.',
    direction('[Fade out]'),
  ],
  [
    'Part four. What did Ruby lose?',
    'Ruby: I left my bag on the train, but a kind man brought it back.',
    'Harry: Was everything in it?',
    'Ruby: My phone and my keys were, but not my glasses.',
  ],
  [
    'Part five. What will each friend bring to the picnic?',
    'Ella: Jack is making a salad, and Sophie is bringing lemonade.',
    'Leo: Then I will bake some biscuits. What about you?',
    'Ella: I cannot cook, so I will bring the music.',
  ],
  ['You now have two minutes to check your answers.', 'That is the end of the test.'],
];

/**
 * A plain string is printed and said alike; otherwise the said form wins, so "8.15" is heard as "a
 * quarter past eight". The said form has to repeat the "Teacher: " in front, because spoken()
 * finds the speaker there and would treat the line as narration without it. Editing only the
 * printed form leaves the script, and so the recording, as it was.
 */
export const saidOf = (line: ScriptLine): string => (typeof line === 'string' ? line : line.said);
