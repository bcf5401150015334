import { expect, test } from 'vitest';
import { programmeFor } from './quiz';

test.each([
  [{ age: '4-7', level: 'cert', goal: 'work' }, 'kinder'],
  [{ age: '8-11', level: 'good', goal: 'ielts' }, 'adventure'],
  [{ age: '12-17', level: 'new', goal: 'ielts' }, 'discovery'],
  [{ age: '12-17', level: 'cert', goal: 'work' }, 'ielts'],
  [{ age: '12-17' }, 'ielts'],
  [{ age: '18+', level: 'new', goal: 'work' }, 'corp'],
  [{ age: '18+', level: 'new', goal: 'school' }, 'ielts'],
  [{}, 'ielts'],
])('%j lead to %s', (answers, programme) => {
  expect(programmeFor(answers)).toBe(programme);
});
