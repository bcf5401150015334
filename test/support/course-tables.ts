/** Before the unit tests: the course files take seconds to print, which no test should spend of its own time. */
export { writeCourseTables as setup } from '../../demo/courses/write';
